#pragma once

#include <vector>

#include "app/tables/inspections.h"

namespace korvelt {

// Prints inspections with what was observed, repaired and assigned. 0, also when the user has
// stopped the listing; 1 after a recorded error.
[[nodiscard]] int ISPPRI(const std::vector<Record<inspections>>& all);

}  // namespace korvelt

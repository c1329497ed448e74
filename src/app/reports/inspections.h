#pragma once

#include <vector>

#include "app/tables/inspections.h"
#include "base/status.h"

namespace korvelt {

// Prints inspections with what was observed, repaired and assigned. Ok, also when the user has
// stopped the listing; Failed after a recorded error.
Status ISPPRI(const std::vector<Record<inspections>>& all);

}  // namespace korvelt

#pragma once

#include <vector>

#include "app/tables/app_table.h"

namespace korvelt {

// Prints fatigue points with all that was assigned to them. 0, also when the user has stopped the
// listing; 1 after a recorded error.
[[nodiscard]] int FAPPRI(const std::vector<Record<fatiguePoints>>& points);

}  // namespace korvelt

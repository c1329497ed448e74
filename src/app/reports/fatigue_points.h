#pragma once

#include <vector>

#include "app/tables/app_table.h"
#include "base/status.h"

namespace korvelt {

// Prints fatigue points with all that was assigned to them. Ok, also when the user has stopped the
// listing; Failed after a recorded error.
Status FAPPRI(const std::vector<Record<fatiguePoints>>& points);

}  // namespace korvelt

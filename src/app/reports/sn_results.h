// The results of SN analyses of a fatigue point, as the engine has stored them.
#pragma once

#include "app/reports/point_results.h"

namespace korvelt {

// One for each time. Empty when there is no such result.
std::vector<FailureStep> SNMREF(int point);

// Print them. 0, also when the user has stopped the listing; 1 after a recorded error.
[[nodiscard]] int SNMPRF(int point);
[[nodiscard]] int SNMPRT(int point);

}  // namespace korvelt

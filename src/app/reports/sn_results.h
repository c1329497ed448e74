// The results of SN analyses of a fatigue point, or from an inspection on, as the engine has stored
// them.
#pragma once

#include <string_view>

#include "app/analyses/result_basis.h"
#include "app/reports/point_results.h"

namespace korvelt {

// One for each time. Empty when there is no such result.
std::vector<FailureStep> SNMREF(const Weld& weld);
ResultBasis snBasis(const Weld& weld);

// Print them. 0, also when the user has stopped the listing; 1 after a recorded error.
[[nodiscard]] int SNMPRF(const Weld& weld);
[[nodiscard]] int SNMPRT(const Weld& weld);

// Draw them: the failure "Probability" or the "Reliability index" over the service life, and the
// time until failure as a "Histogram", "Distribution" or "Complementary Distribution". 1 after a
// recorded error.
[[nodiscard]] int SNMDIF(const Weld& weld, std::string_view quantity);
[[nodiscard]] int SNMDIT(const Weld& weld, std::string_view form);

}  // namespace korvelt

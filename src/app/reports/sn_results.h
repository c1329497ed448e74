// The results of SN analyses of a fatigue point, or from an inspection on, as the engine has stored
// them.
#pragma once

#include <string_view>

#include "app/analyses/result_basis.h"
#include "app/reports/point_results.h"
#include "base/status.h"

namespace korvelt {

// One for each time. Empty when there is no such result.
std::vector<FailureStep> SNMREF(const Weld& weld);
ResultBasis snBasis(const Weld& weld);

// Print them. Ok, also when the user has stopped the listing; Failed after a recorded error.
Status SNMPRF(const Weld& weld);
Status SNMPRT(const Weld& weld);

// Draw them: the failure "Probability" or the "Reliability index" over the service life, and the
// time until failure as a "Histogram", "Distribution" or "Complementary Distribution". Failed after
// a recorded error.
Status SNMDIF(const Weld& weld, std::string_view quantity);
Status SNMDIT(const Weld& weld, std::string_view form);

}  // namespace korvelt

// The results of crack growth analyses of a fatigue point, as the engine has stored them.
#pragma once

#include "app/reports/point_results.h"

namespace korvelt {

struct CrackFailures {
  std::vector<FailureStep> steps = {};  // ascending in time; empty: there is no such result
  bool areAnnual = false;               // within a year from each time, not until then
};
CrackFailures CGMREF(int point);

// Print them. 0, also when the user has stopped the listing; 1 after a recorded error.
[[nodiscard]] int CGMPRF(int point);
[[nodiscard]] int CGMPRT(int point);

}  // namespace korvelt

// The results of crack growth analyses, as the engine has stored them: of a fatigue point, and from
// each of its inspections on.
#pragma once

#include "app/analyses/result_basis.h"
#include "app/reports/point_results.h"
#include "base/status.h"

namespace korvelt {

struct CrackFailures {
  std::vector<FailureStep> steps = {};  // ascending in time; empty: there is no such result
  ResultBasis basis = {};
  bool areAnnual() const { return basis.isAnnual(); }
};
CrackFailures CGMREF(const Weld& weld);

// Print them, those of failures with the results of all later inspections. Ok, also when the user
// has stopped the listing; Failed after a recorded error.
Status CGMPRF(const Weld& weld);
Status CGMPRT(const Weld& weld);

}  // namespace korvelt

// Variables whose distribution is that of a function of other random variables, with a subproblem
// of their own. Each conversion between value and probability is a first-order reliability
// analysis.
#pragma once

#include <memory>

#include "engine/evaluation/analysis.h"

namespace korvelt {

// What the evaluator of the variable needs. The analysis must be complete and live longer.
std::unique_ptr<InnerAnalysis> generatedDistribution(Analysis& analysis, int variable);

}  // namespace korvelt

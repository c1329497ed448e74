// Variables whose value is the probability of an event, in a nested analysis.
#pragma once

#include <memory>

#include "engine/evaluation/analysis.h"

namespace korvelt {

// What the evaluator of the global event needs for such a variable: an analysis of the system, with
// the inputs that the variable passes on. The analysis must be complete and live longer.
std::unique_ptr<InnerAnalysis> eventProbability(Analysis& analysis, int variable);

}  // namespace korvelt

// Where searches begin and how far they go, from what the engineer assigned to variables.
#pragma once

#include <span>
#include <vector>

#include "engine/evaluation/evaluator.h"
#include "engine/form/design_point.h"

namespace korvelt {

// The box of a search from start.v: `bound` in every coordinate, narrower where one of `variables`
// has limits of its own. A limit that cannot be had there is left out.
Status findSearchBox(Evaluator& evaluator, std::span<const int> variables, double bound,
                     SearchStart& start);

// The places in V of `variables`, by which a search leaves the origin.
std::vector<int> coordinatesOf(const AnalysisModel& model, std::span<const int> variables);

}  // namespace korvelt

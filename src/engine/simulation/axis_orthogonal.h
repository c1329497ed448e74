// Corrects the first-order probability of an intersection by simulation: exactly along lines
// through the design point's surroundings, and by simulation over the lines.
#pragma once

#include "engine/simulation/estimate.h"
#include "engine/simulation/run_frame.h"

namespace korvelt {

// Searches the design point, simulates, reports and stores; of a conditioned event both
// probabilities behind it and then their ratio.
Status AOPDRV(Analysis& analysis, RunStart start, ProbabilityEstimate& estimate);

}  // namespace korvelt

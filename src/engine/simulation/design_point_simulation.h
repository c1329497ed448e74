// The probability of the analysed event by simulation around its design point.
#pragma once

#include "engine/simulation/estimate.h"
#include "engine/simulation/run_frame.h"

namespace korvelt {

// Searches the design point, simulates, reports and stores; of a conditioned event both
// probabilities behind it and then their ratio. Failed, after a message: there is no estimate.
Status DPPDRV(Analysis& analysis, RunStart start, ProbabilityEstimate& estimate);

}  // namespace korvelt

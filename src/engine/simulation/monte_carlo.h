// The probability of the analysed event by Monte Carlo simulation.
#pragma once

#include "engine/simulation/estimate.h"
#include "engine/simulation/run_frame.h"

namespace korvelt {

// Simulates, reports and stores. Failed: a sample had no value, and what was simulated before it is
// stored; or nothing could be simulated, and the estimate is empty.
Status MCPDRV(Analysis& analysis, RunStart start, ProbabilityEstimate& estimate);

}  // namespace korvelt

// The probability of the analysed event by directional simulation: exactly along each direction of
// standard normal space, and by simulation over the directions.
#pragma once

#include "engine/simulation/estimate.h"
#include "engine/simulation/run_frame.h"

namespace korvelt {

struct DirectionalResult {
  ProbabilityEstimate estimate;
  bool hasSensitivities = false, hasImportance = false;
};

// Simulates, reports and stores. Failed: a limit state had no value, and what was simulated before
// it is stored; or nothing could be simulated.
Status DSPDRV(Analysis& analysis, RunStart start, DirectionalResult& result);

}  // namespace korvelt

// The distribution of a variable, from samples.
#pragma once

#include "engine/simulation/run_frame.h"

namespace korvelt {

// Simulate, report and store. Failed: a sample had no value, and what was simulated before it is
// stored.
Status MCDDRV(Analysis& analysis, RunStart start);  // Monte Carlo
Status LHSDRV(Analysis& analysis, RunStart start);  // Latin hypercube

}  // namespace korvelt

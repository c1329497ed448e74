// The distribution of a variable along a discrete process, from many courses of it.
#pragma once

#include "engine/simulation/run_frame.h"

namespace korvelt {

// Moments at every time point, and how they depend on the sensitivity parameters; printed and
// stored.
Status DPCDRV(Analysis& analysis, RunStart start);

}  // namespace korvelt

// The crack growth analyses of a fatigue point, or from an inspection on: what was observed until
// then updates the reliability. The results are stored under the names of the analyses.
#pragma once

#include "app/analyses/point_runs.h"
#include "base/status.h"

namespace korvelt {

// The probability of failure over the service life; or only the model for it. Failed after a
// recorded error.
Status CGMANF(RunMode mode, const Weld& weld);

// The time until failure: its distribution, or a number at the means.
Status CGMANT(RunMode mode, const Weld& weld);

}  // namespace korvelt

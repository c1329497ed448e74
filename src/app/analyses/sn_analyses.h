// The SN analyses of a fatigue point, or from an inspection with a repair.
#pragma once

#include "app/analyses/point_runs.h"
#include "base/status.h"

namespace korvelt {

// The probability of failure over the service life; or only the model for it. Failed after a
// recorded error. The result is stored under the name of the analysis.
Status SNMANF(RunMode mode, const Weld& weld);

// The time until failure: its distribution, or, with the design curve, a number.
Status SNMANT(RunMode mode, const Weld& weld);

}  // namespace korvelt

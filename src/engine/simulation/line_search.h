// Where single events happen along a line.
#pragma once

#include <vector>

#include "base/function_ref.h"
#include "engine/basis/options.h"
#include "engine/basis/status.h"

namespace korvelt {

struct LineInterval {
  double from = 0, to = 0;
};

// Takes those parts out of the intervals in which a limit state is not below 0. `middle` is the
// place nearest to the origin. The options say how thoroughly it searches.
using LimitStateOnLine = FunctionRef<Status(double place, double& value)>;
Status YINTR1(LimitStateOnLine limitState, const AnalysisOptions::AxisOrthogonal& options,
              double middle, std::vector<LineInterval>& intervals);

}  // namespace korvelt

// Integrates a function that is smooth almost everywhere.
#pragma once

#include <span>

#include "base/function_ref.h"

namespace korvelt {

// What became of an integral. `NotResolved`: f changes faster than the smallest parts show.
enum class Integration { Done, NotResolved, FunctionFailed };

// The integral of f over x from `from` to `to`, negative when `to` is the smaller one. Where f is
// no number the integration ends at once.
//
// A smooth f takes 17 or 33 points. Where it bends or jumps, parts are halved up to 20 times, as
// long as the error of one is above `accuracy` of the whole integral: that costs points, and none
// of the accuracy. The points are saved where the caller knows the `jumps`; those outside the
// integral don't matter.
[[nodiscard]] Integration integrate(FunctionRef<double(double x)> f, double from, double to,
                                    std::span<const double> jumps, double accuracy,
                                    double& integral);

}  // namespace korvelt

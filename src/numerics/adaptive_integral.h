// Integrates a function that is smooth almost everywhere.
#pragma once

#include <span>

#include "base/function_ref.h"

namespace korvelt {

// The integral of f over x from `from` to `to`, negative when `to` is the smaller one. f returns 0
// and its value, or anything else, which ends the integration and is returned.
//
// Romberg's method on 33 points; where its error is above `accuracy` of the whole integral the part
// is halved, up to 20 times. So a bend or a jump of f costs points, and none of the accuracy. The
// points are saved where the caller knows the `jumps`; those outside the integral don't matter.
//
// Returns `notResolved` where f changes faster than the smallest parts show.
inline constexpr int notResolved = -1;
[[nodiscard]] int integrate(FunctionRef<int(double x, double& y)> f, double from, double to,
                            std::span<const double> jumps, double accuracy, double& integral);

}  // namespace korvelt

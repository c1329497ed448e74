// Weibull distributions with a given lower bound through computed fractiles.
#pragma once

#include <array>
#include <span>

#include "base/status.h"

namespace korvelt {

// Fits the points (value, probability of exceedance) by a straight line on Weibull paper; without
// weights all count the same. The result are the three values of the Weibull input sequence that is
// asked for.
Status WBLFTN(int sequence, std::span<const double> values, std::span<const double> exceedances,
              std::span<const double> weights, double low, std::array<double, 3>& result);

// Passes exactly through two points (value, probability of NON-exceedance).
Status WBLFT2(int sequence, double x1, double x2, double p1, double p2, double low,
              std::array<double, 3>& result);

}  // namespace korvelt

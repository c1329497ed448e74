// Correlation of two variables, seen from their values and from their standard normal fractiles
// (the Nataf model).
#pragma once

#include <span>

#include "distributions/distribution.h"

namespace korvelt {

// The coefficients E[x(Z) He(k, Z)] for k = 1, 2, ... of the value x(z) in Hermite polynomials of
// its standard normal fractile; at most 19 of them.
Status DISHEX(const Distribution& distribution, std::span<double> coefficients);

enum class CorrelationOf { Fractiles, Values };

// Turns the correlation of two variables into that of their fractiles, or back: `wanted` names the
// result, `given` is the other one. Where the values cannot be as correlated as given, it fails,
// and `result` is the nearest that is possible.
Status DISCOR(CorrelationOf wanted, const Distribution& first, const Distribution& second,
              double given, double& result);

// By how much the correlation of the values grows with that of the fractiles.
Status correlationSlope(const Distribution& first, const Distribution& second, double ofFractiles,
                        double& slope);

}  // namespace korvelt

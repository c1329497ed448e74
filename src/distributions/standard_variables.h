// The gamma variable with scale 1 and the beta variable on 0 to 1, on which half a dozen families
// stand. Their values are given by logarithms, because for small shapes they lie far below the
// smallest double. Shapes are above 0 and finite.
#pragma once

#include "numerics/log_tails.h"

namespace korvelt {

// ln(x / shape) of the gamma variable at the standard normal fractile z, F(x) = Phi(z).
double gammaFromFractile(double shape, double z);

// Both tails of the gamma variable where it is as small as exp(`logarithm`), which may be no
// double.
LogTails smallGammaTails(double shape, double logarithm);

// The derivative of ln(x / shape) to ln(shape) at a fixed fractile, where it has this value.
double gammaShapeSlope(double shape, double logRatio);

// ln(x / (1 - x)) of the beta variable with density x^(a-1) (1 - x)^(b-1) at the fractile z.
double betaFromFractile(double a, double b, double z);

// The derivatives of ln(x / (1 - x)) at a fixed fractile, with t = a + b: to the mean a / t for a
// fixed t, and to ln(t) for a fixed mean. `complement` is 1 - x.
struct BetaSlopes {
  double toMean;
  double toTotal;
};
BetaSlopes betaShapeSlopes(double a, double b, double x, double complement);

}  // namespace korvelt

#include "numerics/point_masses.h"

#include <cmath>

#include "numerics/constants.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

// ln Gamma(x + 1) - (x ln x - x), without cancellation for large x.
double stirlingRest(double x) {
  if (x >= 10) return 0.5 * std::log(x) + logSqrt2Pi + D9LGMC(x);
  return x == 0 ? 0 : std::lgamma(x + 1) - x * std::log(x) + x;
}

// count ln(mean / count) - (mean - count), which is about -(mean - count)^2 / (2 count). The
// difference is given apart because rounding of the mean would spoil it.
double deviance(double count, double mean, double difference) {
  if (count == 0) return -difference;
  const double u = difference / count;
  if (std::abs(u) < 0.4) return count * logRemainder(u);
  const double ratio = mean / count;
  const double logRatio = std::isinf(ratio) ? std::log(mean) - std::log(count) : std::log(ratio);
  return count * logRatio - difference;
}

}  // namespace

double logPoissonMass(double count, double mean) {
  return deviance(count, mean, mean - count) - stirlingRest(count);
}

double logBinomialMass(double a, double b, double p, double q) {
  const double n = a + b;
  const double difference = p * b - q * a;  // n p - a = b - n q
  return deviance(a, n * p, difference) + deviance(b, n * q, -difference) + stirlingRest(n) -
         stirlingRest(a) - stirlingRest(b);
}

}  // namespace korvelt

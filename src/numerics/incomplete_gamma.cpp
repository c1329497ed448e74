#include "numerics/incomplete_gamma.h"

#include <cmath>

#include "numerics/constants.h"
#include "numerics/error_record.h"
#include "numerics/point_masses.h"
#include "numerics/special_functions.h"
#include "numerics/tail_integral.h"

namespace korvelt {

namespace {

// The sum of (-x)^n / (n! (a + n)) over n = 1, 2, ..., for x up to about 1. With an a just beside a
// negative integer one late term is large.
double alternatingSum(double a, double x) {
  double power = 1;
  double sum = 0;
  for (int n = 1; std::abs(power) > guard::epsilon || (power != 0 && n <= 1 - a); ++n) {
    power *= -x / n;
    sum += power / (a + n);
  }
  return sum;
}

// The integral of t^(a-1) exp(-t) from x to infinity, divided by Gamma(1 + a), for |a| up to 1 and
// x up to 1. Nothing cancels around a = 0.
double upperNearZero(double a, double x) {
  const double slope = std::log(x) - logGammaSlope(a);
  return -slope * DEXPRL(a * slope) - std::exp(a * slope) * alternatingSum(a, x);
}

// For large a: the density at x times the integral of its fall beyond x, in multiples of x.
LogTails bySteepFall(double a, double x, double logMass) {
  const double logDensity = logMass + std::log(a);
  const double slope = x - a + 1;
  if (x > a) {
    const double tail = logDensity + logTailIntegral(slope, a - 1, infinity, [&](double s) {
                          return (a - 1) * logRemainder(s) - slope * s;
                        });
    return {logComplement(tail), tail};
  }
  const double tail = logDensity + logTailIntegral(-slope, a - 1, 1, [&](double s) {
                        return (a - 1) * logRemainder(-s) + slope * s;
                      });
  return {tail, logComplement(tail)};
}

}  // namespace

// By 1 / a (1 + x / (a + 1) + x^2 / ((a + 1) (a + 2)) + ...).
double scaledLowerGamma(double a, double x) {
  double term = 1;
  double sum = 1;
  for (double n = a + 1; term > sum * guard::epsilon; ++n) {
    term *= x / n;
    sum += term;
  }
  return sum / a;
}

// The continued fraction of Legendre for the integral from x to infinity, divided by x^a exp(-x):
// 1 / (x + 1 - a - 1 (1 - a) / (x + 3 - a - 2 (2 - a) / (x + 5 - a - ...))). It is summed as a
// series, which needs one division a term. For x >= 1, any a below x, and for a far below 0.
double scaledUpperGamma(double a, double x) {
  double ratio = 0;
  double term = 1;
  double sum = 1;
  for (double k = 1; std::abs(term) > sum * guard::epsilon && k < 100000; ++k) {
    const double numerator = k * (a - k) * (1 + ratio);
    ratio = -numerator / ((x - 1 - a + 2 * k) * (x + 1 - a + 2 * k) + numerator);
    term *= ratio;
    sum += term;
  }
  return sum / (x + 1 - a);
}

LogTails logIncompleteGamma(double a, double x) {
  return logIncompleteGamma(a, x, logPoissonMass(a, x));
}

LogTails logIncompleteGamma(double a, double x, double logMass) {
  if (!(a > 0 && a < infinity && x >= 0)) return {notANumber, notANumber};
  if (x == 0) return {-infinity, 0};
  if (std::isinf(x)) return {0, -infinity};
  if (a >= 1000) return bySteepFall(a, x, logMass);
  if (a <= 1 && x <= 1) {
    const double lower =
        a * (std::log(x) - logGammaSlope(a)) + std::log1p(a * alternatingSum(a, x));
    return {lower, lower < -ln2 ? logComplement(lower) : std::log(a * upperNearZero(a, x))};
  }
  if (x < a + 1) {
    const double lower = logMass + std::log(a * scaledLowerGamma(a, x));
    return {lower, logComplement(lower)};
  }
  const double upper = logMass + std::log(a * scaledUpperGamma(a, x));
  return {logComplement(upper), upper};
}

double DGAMI(double a, double x) {
  if (!(a > 0)) return withError(notANumber, "DGAMI   A MUST BE GT ZERO", 1);
  if (!(x >= 0)) return withError(notANumber, "DGAMI   X MUST BE GE ZERO", 2);
  return std::exp(logIncompleteGamma(a, x).lower + std::lgamma(a));
}

double DGAMIC(double a, double x) {
  if (!(x >= 0)) return withError(notANumber, "DGAMIC  X IS NEGATIVE", 2);
  if (x == 0 && !(a > 0))
    return withError(notANumber, "DGAMIC  X = 0 AND A LE 0 SO DGAMIC IS UNDEFINED", 3);
  if (a > 0) return std::exp(logIncompleteGamma(a, x).upper + std::lgamma(a));
  if (x >= 1 || a < -50) return std::exp(a * std::log(x) - x) * scaledUpperGamma(a, x);
  // Down from the exponent nearest to 0 by partial integration.
  double exponent = a - std::round(a);
  double integral = std::tgamma(1 + exponent) * upperNearZero(exponent, x);
  while (exponent > a + 0.5) {
    exponent -= 1;
    integral = (integral - std::exp(exponent * std::log(x) - x)) / exponent;
  }
  return integral;
}

double DGAMIT(double a, double x) {
  if (!(x >= 0)) return withError(notANumber, "DGAMIT  X IS NEGATIVE", 2);
  if (x == 0) return DGAMR(a + 1);
  if (isGammaPole(a)) return std::pow(x, -a);
  if (a > 0) return std::exp(logIncompleteGamma(a, x).lower - a * std::log(x));
  if (x <= 1) return DGAMR(a + 1) * (1 + a * alternatingSum(a, x));
  return std::pow(x, -a) * (1 - DGAMIC(a, x) * DGAMR(a));
}

}  // namespace korvelt

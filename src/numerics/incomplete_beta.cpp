#include "numerics/incomplete_beta.h"

#include <cmath>

#include "numerics/constants.h"
#include "numerics/error_record.h"
#include "numerics/point_masses.h"
#include "numerics/special_functions.h"
#include "numerics/tail_integral.h"

namespace korvelt {

namespace {

// Below, y is always 1 - x, and the lower tail I_x(a, b) is what is computed.

// Both tails for a <= 1 and small x: I = x^a / (a B(a, b)) (1 + a S) with the series
// S = (1 - b) x / (a + 1) + (1 - b) (2 - b) x^2 / (2! (a + 2)) + ...
LogTails byPowerSeries(double x, double a, double b) {
  const double power = a * (std::log(x) - logBetaSlope(a, b));
  double term = 1;
  double sum = 0;
  for (int n = 1; std::abs(term) > guard::epsilon * 0.1; ++n) {
    term *= (n - b) * x / n;
    sum += term / (a + n);
  }
  const double lower = power + std::log1p(a * sum);
  return {lower, lower < -ln2 ? logComplement(lower)
                              : std::log(-std::expm1(power) - std::exp(power) * a * sum)};
}

// 1 + x (a + b) / (a + 1) + x^2 (a + b) (a + b + 1) / ((a + 1) (a + 2)) + ...: only positive terms.
double positiveSeries(double x, double a, double b) {
  double term = 1;
  double sum = 1;
  for (double n = 0; term > sum * guard::epsilon; ++n) {
    term *= x * (a + b + n) / (a + 1 + n);
    sum += term;
  }
  return sum;
}

// The same sum by a continued fraction (Didonato and Morris), for x close to 1 but still at most
// about the mean, where the series is slow. x and y enter so that neither loses its digits.
double continuedFraction(double x, double y, double a, double b) {
  const double distance = x > y ? (a + b) * y - b : a - (a + b) * x;  // a - (a + b) x
  const double start = 1 + distance;
  double numerator = 1;
  double numeratorBefore = 0;
  double denominator = start / (1 + 1 / a);
  double denominatorBefore = 1;
  double ratio = (1 + 1 / a) / start;
  for (double n = 1; n < 100000; ++n) {
    const double w = n * (b - n) * x;
    const double s = a + 2 * n - 1;
    const double alpha = (a + n - 1) * (a + b + n - 1) / (s * s) * w * x;
    const double beta = n + w / s + (a + n) / (s + 2) * (start + n * (1 + y));
    const double nextNumerator = alpha * numeratorBefore + beta * numerator;
    const double nextDenominator = alpha * denominatorBefore + beta * denominator;
    const double before = ratio;
    ratio = nextNumerator / nextDenominator;
    if (std::abs(ratio - before) <= 2 * guard::epsilon * ratio) break;
    // Scaled, so that nothing overflows.
    numeratorBefore = numerator / nextDenominator;
    denominatorBefore = denominator / nextDenominator;
    numerator = ratio;
    denominator = 1;
  }
  return a * ratio;
}

// For large shapes: the density at x times the integral of its fall below x, in multiples of x.
double bySteepFall(double x, double y, double a, double b, double logMass) {
  const double odds = x / y;
  const double logDensity = logMass + std::log(a / (a + b) * b / y);
  const double slope = (a - 1) - (b - 1) * odds;
  const double curvature = (a - 1) + (b - 1) * odds * odds;
  return logDensity + logTailIntegral(slope, curvature, 1, [&](double s) {
           return (a - 1) * logRemainder(-s) + (b - 1) * logRemainder(odds * s) - slope * s;
         });
}

// ln I for x up to about the mean.
double lowerTail(double x, double y, double a, double b, double logMass) {
  if (a >= 1000 && b >= 1000) return bySteepFall(x, y, a, b, logMass);
  const double sum = x < 0.7 ? positiveSeries(x, a, b) : continuedFraction(x, y, a, b);
  return logMass + std::log(b / (a + b) * sum);
}

}  // namespace

LogTails logIncompleteBeta(double x, double complement, double a, double b) {
  return logIncompleteBeta(x, complement, a, b, logBinomialMass(a, b, x, complement));
}

LogTails logIncompleteBeta(double x, double complement, double a, double b, double logMass) {
  const bool inDomain = a > 0 && a < infinity && b > 0 && b < infinity && x >= 0 && complement >= 0;
  if (!inDomain) return {notANumber, notANumber};
  if (x == 0) return {-infinity, 0};
  if (complement == 0) return {0, -infinity};
  if (a <= 1 && x <= 0.5 && b * x <= 0.7) return byPowerSeries(x, a, b);
  if (b <= 1 && complement <= 0.5 && a * complement <= 0.7) {
    const auto [lower, upper] = byPowerSeries(complement, b, a);
    return {upper, lower};
  }
  if (x * b <= complement * a) {
    const double lower = lowerTail(x, complement, a, b, logMass);
    return {lower, logComplement(lower)};
  }
  const double upper = lowerTail(complement, x, b, a, logMass);
  return {logComplement(upper), upper};
}

double DBETAI(double x, double a, double b) {
  if (!(x >= 0 && x <= 1)) return withError(notANumber, "DBETAI  X IS NOT IN THE RANGE (0,1)", 1);
  if (!(a > 0 && b > 0)) return withError(notANumber, "DBETAI  A AND/OR B IS LE ZERO", 2);
  return std::exp(logIncompleteBeta(x, 1 - x, a, b).lower);
}

double DBETIN(double x, double a, double b) {
  const double lower = logIncompleteBeta(x, 1 - x, a, b).lower;
  return std::isfinite(lower) ? lower : 1;
}

}  // namespace korvelt

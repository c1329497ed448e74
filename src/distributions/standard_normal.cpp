#include "distributions/standard_normal.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>

#include "numerics/constants.h"
#include "numerics/log_tails.h"

namespace korvelt {

namespace {

constexpr double halfSqrt2 = 0.5 * std::numbers::sqrt2;

// Beyond this z the tail falls below the smallest double, and the series takes over.
constexpr double farTail = 37;

// (1 - Phi(x)) x / phi(x) for x >= 37: 1 - 1/x^2 + 3/x^4 - 15/x^6 + ...
double farMillsRatio(double x) {
  const double y = 1 / (x * x);
  return 1 - y * (1 - y * (3 - y * (15 - y * (105 - y * 945))));
}

template <std::size_t n>
double polynomial(const std::array<double, n>& coefficients, double x) {
  double sum = 0;
  for (const double c : coefficients) sum = sum * x + c;
  return sum;
}

// The lower fractile z < 0 for r = sqrt(-ln Phi(z)) (Wichura's rational approximations, which are
// right to the last digits).
double lowerFractile(double r) {
  constexpr std::array a{7.7454501427834140764e-4, .0227238449892691845833, .24178072517745061177,
                         1.27045825245236838258,   3.64784832476320460504,  5.7694972214606914055,
                         4.6303378461565452959,    1.42343711074968357734};
  constexpr std::array b{1.05075007164441684324e-9, 5.475938084995344946e-4,
                         .0151986665636164571966,   .14810397642748007459,
                         .68976733498510000455,     1.6763848301838038494,
                         2.05319162663775882187,    1.0};
  constexpr std::array c{2.01033439929228813265e-7, 2.71155556874348757815e-5,
                         .0012426609473880784386,   .026532189526576123093,
                         .29656057182850489123,     1.7848265399172913358,
                         5.4637849111641143699,     6.6579046435011037772};
  constexpr std::array d{2.04426310338993978564e-15, 1.4215117583164458887e-7,
                         1.8463183175100546818e-5,   7.868691311456132591e-4,
                         .0148753612908506148525,    .13692988092273580531,
                         .59983220655588793769,      1.0};
  if (r <= 5) return -polynomial(a, r - 1.6) / polynomial(b, r - 1.6);
  if (r <= 26) return -polynomial(c, r - 5) / polynomial(d, r - 5);
  // ln Phi(z) = -z^2/2 - ln(sqrt(2 pi) |z|) + ln(Mills ratio times |z|): the iteration gains three
  // digits and more a step.
  double x = r * std::numbers::sqrt2;
  for (int step = 0; step < 6; ++step)
    x = std::sqrt(2 * (r * r - logSqrt2Pi - std::log(x) + std::log(farMillsRatio(x))));
  return -x;
}

}  // namespace

// Wichura's rational approximation around the median.
double fractileAroundMedian(double q) {
  constexpr std::array a{2509.0809287301226727, 33430.575583588128105, 67265.770927008700853,
                         45921.953931549871457, 13731.693765509461125, 1971.5909503065514427,
                         133.14166789178437745, 3.387132872796366608};
  constexpr std::array b{
      5226.495278852545925,  28729.085735721942674, 39307.89580009271061,  21213.794301586595867,
      5394.1960214247511077, 687.1870074920579083,  42.313330701600911252, 1.0};
  const double r = 0.180625 - q * q;
  return q * polynomial(a, r) / polynomial(b, r);
}

double normalProbability(double z) { return 0.5 * std::erfc(-z * halfSqrt2); }

Status DISNOR(DensityMode mode, double z, DensityResult& result) {
  const double logDensity = logNormalDensity(z);
  if (mode == DensityMode::LogDensity) {
    result.density = logDensity;
    return std::isinf(logDensity) ? Status::Failed : Status::Ok;
  }
  Status status = Status::Ok;
  if (wantsLower(mode) || wantsUpper(mode)) {
    const double tail = normalProbability(wantsLower(mode) ? z : -z);
    const bool underflow = tail < std::numeric_limits<double>::min();
    result.probability = underflow ? 0 : tail;
    if (underflow) status = Status::Failed;
  }
  if (wantsDensity(mode)) {
    const bool underflow = logDensity < guard::logTiny;
    result.density = underflow ? 0 : std::exp(logDensity);
    if (underflow) status = Status::Failed;
  }
  return status;
}

double DISLNP(double z) {
  // Up to 0.7 the logarithm of Phi itself has all digits, and is faster.
  if (z > 0.7) return std::log1p(-0.5 * std::erfc(z * halfSqrt2));
  if (z < -farTail) return logNormalDensity(z) - std::log(-z) + std::log(farMillsRatio(z));
  return std::log(0.5 * std::erfc(-z * halfSqrt2));
}

double DISLNI(double logProbability) {
  if (logProbability < -0.5 * guard::huge) return -guard::sqrtHuge;
  const double l = std::min(logProbability, -guard::tiny);
  const double p = std::exp(l);
  if (std::abs(p - 0.5) <= 0.425) return fractileAroundMedian(p - 0.5);
  if (p < 0.5) return lowerFractile(std::sqrt(-l));
  return -lowerFractile(std::sqrt(-std::log(-std::expm1(l))));
}

double DISMRT(double z) {
  if (z < -farTail) return -z / farMillsRatio(z);
  return normalDensity(z) / normalProbability(z);
}

Status DISNIP(double probability, double& z) {
  if (!hasFractile(probability)) return Status::Failed;
  if (std::abs(probability - 0.5) <= 0.425)
    z = fractileAroundMedian(probability - 0.5);
  else if (probability < 0.5)
    z = DISLNI(std::log(probability));
  else
    z = -DISLNI(std::log(1 - probability));
  return Status::Ok;
}

double DISLSE(double a, double b, double signA, double signB, double& sign) {
  if (a == b && signA != signB) {
    sign = 0;
    return 0;
  }
  sign = a >= b ? signA : signB;
  const double larger = std::max(a, b);
  const double difference = std::min(a, b) - larger;
  return larger + (signA == signB ? std::log1p(std::exp(difference)) : logComplement(difference));
}

}  // namespace korvelt

#include "numerics/special_functions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "numerics/constants.h"
#include "numerics/error_record.h"

namespace korvelt {

namespace {

constexpr double smallestNormal = 2.225073859E-308;

}  // namespace

bool isGammaPole(double x) { return x <= 0 && x == std::floor(x); }

bool isBesideGammaPole(double x) {
  constexpr double halfPrecision = 1.4901161193847656e-08;
  return x < -0.5 && std::abs((x - std::round(x)) / x) < halfPrecision;
}

double DGAMMA(double x) {
  if (x == 0) return withError(notANumber, "DGAMMA  X IS 0", 4);
  if (isGammaPole(x)) return withError(notANumber, "DGAMMA  X IS A NEGATIVE INTEGER", 4);
  if (x > guard::gammaTo) return withError(infinity, "DGAMMA  X SO BIG GAMMA OVERFLOWS", 3);
  if (x < guard::gammaFrom) return withError(0, "DGAMMA  X SO SMALL GAMMA UNDERFLOWS", 2);
  if (isBesideGammaPole(x))
    SETERR("DGAMMA  ANSWER LT HALF PRECISION BECAUSE X TOO NEAR NEGATIVE INTEGER", 1);
  return std::tgamma(x);
}

double DGAMR(double x) {
  if (isGammaPole(x)) return 0;
  if (x > guard::gammaFrom && x < guard::gammaTo) return 1 / std::tgamma(x);
  double logarithm, sign;
  DLGAMS(x, logarithm, sign);
  return sign * std::exp(-logarithm);
}

double DLNGAM(double x) {
  if (isGammaPole(x)) return withError(notANumber, "DLNGAM  X IS A NEGATIVE INTEGER", 3);
  if (isBesideGammaPole(x))
    SETERR("DLNGAM  ANSWER LT HALF PRECISION BECAUSE X TOO NEAR NEGATIVE INTEGER", 1);
  const double result = std::lgamma(x);
  if (std::isinf(result)) SETERR("DLNGAM  DABS(X) SO BIG DLNGAM OVERFLOWS", 2);
  return result;
}

void DLGAMS(double x, double& logarithm, double& sign) {
  logarithm = DLNGAM(x);
  sign = x <= 0 && std::fmod(std::ceil(x), 2) == 0 ? -1 : 1;
}

double logGammaSlope(double a) {
  if (std::abs(a) > 0.1) return std::lgamma(1 + a) / a;
  // (-1)^k zeta(k) / k for k = 15 to 2.
  constexpr std::array coefficients{
      -0.0666687058824204680, 0.0714329462953613361, -0.0769325164113521915, 0.0833538405461090037,
      -0.0909540171458290422, 0.1000994575127818085, -0.1113342658695646905, 0.1255096695247430425,
      -0.1440498967688461181, 0.1695571769974081900, -0.2073855510286739853, 0.2705808084277845479,
      -0.4006856343865314285, 0.8224670334241132182};
  double sum = 0;
  for (const double c : coefficients) sum = sum * a + c;
  return sum * a - std::numbers::egamma;
}

double logBetaSlope(double a, double b) {
  if (a > 1e-5) return (std::log(a) + DLBETA(a, b)) / a;
  // By the slope in the middle, because the terms would cancel.
  return std::log1p(a / b) / a + logGammaSlope(a) - DPSI(1 + b + 0.5 * a);
}

double D9LGMC(double x) {
  if (!(x >= 10)) return withError(notANumber, "D9LGMC  X MUST BE GE 10", 1);
  // Stirling's series: B(2k) / (2k (2k - 1) x^(2k - 1)).
  constexpr std::array coefficients{-3617.0 / 122400, 1.0 / 156,  -691.0 / 360360, 1.0 / 1188,
                                    -1.0 / 1680,      1.0 / 1260, -1.0 / 360,      1.0 / 12};
  const double y = 1 / (x * x);
  double sum = 0;
  for (const double c : coefficients) sum = sum * y + c;
  return sum / x;
}

double DPSI(double x) {
  if (x == 0) return withError(notANumber, "DPSI    X IS 0", 2);
  if (isGammaPole(x)) return withError(notANumber, "DPSI    X IS A NEGATIVE INTEGER", 3);
  if (isBesideGammaPole(x))
    SETERR("DPSI    ANSWER LT HALF PRECISION BECAUSE X TOO NEAR NEGATIVE INTEGER", 1);
  if (x < 0) {
    // psi(1 - x) - psi(x) = pi cot(pi x), whose period is 1.
    return DPSI(1 - x) - std::numbers::pi / std::tan(std::numbers::pi * (x - std::round(x)));
  }
  double shift = 0;
  for (; x < 10; ++x) shift += 1 / x;
  // ln x - 1/(2x) - sum of B(2k) / (2k x^(2k)).
  constexpr std::array coefficients{-3617.0 / 8160, 1.0 / 12,  -691.0 / 32760, 1.0 / 132,
                                    -1.0 / 240,     1.0 / 252, -1.0 / 120,     1.0 / 12};
  const double y = 1 / (x * x);
  double sum = 0;
  for (const double c : coefficients) sum = (sum + c) * y;
  return std::log(x) - 0.5 / x - sum - shift;
}

double DEXPRL(double x) { return x == 0 ? 1 : x == infinity ? x : std::expm1(x) / x; }

double DLNREL(double x) {
  if (x <= -1) SETERR("DLNREL  X IS LE -1", 2);
  return std::log1p(x);
}

double logRemainder(double x) {
  if (std::abs(x) > 0.4) return std::log1p(x) - x;
  // With r = x / (2 + x): ln(1 + x) = 2 (r + r^3/3 + r^5/5 + ...) and x = 2r / (1 - r).
  const double r = x / (2 + x);
  const double y = r * r;
  double sum = 0;
  double power = 1;
  for (int k = 3; power > guard::epsilon; k += 2) {
    sum += power / k;
    power *= y;
  }
  return r * (2 * y * sum - x);
}

double DERF(double x) { return std::erf(x); }

double DERFC(double x) {
  const double result = std::erfc(x);
  if (result < smallestNormal)
    return withError(smallestNormal, "DERFC   X SO BIG ERFC UNDERFLOWS", 1);
  return result;
}

double DCOT(double x) {
  if (std::abs(x) < smallestNormal) {
    return withError(std::copysign(infinity, x),
                     "DCOT    DABS(X) IS ZERO OR SO SMALL DCOT OVERFLOWS", 2);
  }
  if (std::abs(x) > 1 / (2 * guard::epsilon))
    return withError(notANumber, "DCOT    NO PRECISION BECAUSE DABS(X) IS BIG", 3);
  return 1 / std::tan(x);
}

double DLBETA(double a, double b) {
  if (!(a > 0 && b > 0)) return withError(notANumber, "DLBETA  BOTH ARGUMENTS MUST BE GT ZERO", 1);
  const double p = std::min(a, b);
  const double q = std::max(a, b);
  const double sum = p + q;
  if (q < 10) return std::lgamma(p) + std::lgamma(q) - std::lgamma(sum);
  // For large arguments the logarithms of the gamma functions cancel: take Stirling's formula apart
  // and keep only what remains.
  const double correction = D9LGMC(q) - D9LGMC(sum);
  const double logRatio = std::log1p(-p / sum);
  if (p < 10) return std::lgamma(p) + correction + p - p * std::log(sum) + (q - 0.5) * logRatio;
  return -0.5 * std::log(q) + logSqrt2Pi + D9LGMC(p) + correction + (p - 0.5) * std::log(p / sum) +
         q * logRatio;
}

double DBETA(double a, double b) {
  if (!(a > 0 && b > 0)) return withError(notANumber, "DBETA   BOTH ARGUMENTS MUST BE GT 0", 2);
  if (a + b < guard::gammaTo) return std::tgamma(a) * (std::tgamma(b) / std::tgamma(a + b));
  const double logarithm = DLBETA(a, b);
  if (logarithm < std::log(smallestNormal))
    return withError(-1, "DBETA   A AND/OR B SO BIG BETA UNDERFLOWS", 1);
  return std::exp(logarithm);
}

}  // namespace korvelt

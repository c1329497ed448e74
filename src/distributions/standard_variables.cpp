#include "distributions/standard_variables.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "distributions/standard_normal.h"
#include "numerics/constants.h"
#include "numerics/incomplete_beta.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/point_masses.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

// ln of what changes no digit beside 1.
constexpr double negligible = -37;

// What a variable is like at a point u of the scale in which its density is log-concave.
struct Point {
  LogTails tails;
  double logDensity;
  std::array<double, 5> slopes;  // the derivatives of logDensity from the first to the fifth
};

// The s for which the density over u to u + s holds `probability` times the density at u, for a
// small s: from the Taylor series of the density.
double shortStep(const std::array<double, 5>& h, double probability) {
  const auto [h1, h2, h3, h4, h5] = h;
  const double f2 = h1 * h1 + h2;
  const double f3 = h1 * (f2 + 2 * h2) + h3;
  const double f4 = h1 * (f3 + 3 * h3) + 3 * h2 * f2 + h4;
  const double f5 = h1 * (f4 + 4 * h4) + 4 * h2 * f3 + 6 * h3 * f2 + h5;
  double s = probability;
  for (int i = 0; i < 4; ++i) {
    const double held =
        s * (1 + s / 2 * (h1 + s / 3 * (f2 + s / 4 * (f3 + s / 5 * (f4 + s / 6 * f5)))));
    const double density = 1 + s * (h1 + s / 2 * (f2 + s / 3 * (f3 + s / 4 * (f4 + s / 5 * f5))));
    s -= (held - probability) / density;
  }
  return s;
}

// The u at the fractile z, from the smaller tail: Halley's method until the rest is short. ln of
// both tails is concave in u, so that it settles from any start.
template <typename At>
double solveTail(double z, double start, At at) {
  constexpr double shortDistance = 0.05;
  const bool lower = z <= 0;
  const double wanted = DISLNP(-std::abs(z));
  double u = start;
  for (int step = 0; step < 100; ++step) {
    const Point point = at(u);
    const double tail = lower ? point.tails.lower : point.tails.upper;
    const double error = tail - wanted;
    const double direction = lower ? 1 : -1;
    const double slope = std::exp(point.logDensity - tail) * direction;
    // Short is a step within which the density changes little.
    const double change = std::expm1(-error) / slope;
    const double rate = 1 + std::abs(point.slopes[0]) + std::sqrt(std::abs(point.slopes[1]));
    if (std::abs(change) * rate < shortDistance) return u + shortStep(point.slopes, change);
    const double newton = -error / slope;
    const double halley = 1 + 0.5 * newton * (point.slopes[0] - slope);
    u += std::clamp(newton / std::clamp(halley, 0.5, 2.0), -20.0, 20.0);
  }
  return notANumber;
}

// du / dp where F stays, for a parameter p: minus the change of F with p over the density of u. The
// change is that of the smaller tail between p - step and p + step.
double slopeFromTails(const LogTails& below, const LogTails& above, double step,
                      double logDensity) {
  const bool lower = above.lower < above.upper;
  const double change = lower ? below.lower - above.lower : above.upper - below.upper;
  const double tail = 0.5 * (lower ? below.lower + above.lower : above.upper + below.upper);
  return change / (2 * step) * std::exp(tail - logDensity);
}

constexpr double smallStep = 1e-5;

// Where to start for the gamma variable.
struct GammaStart {
  double logRatio;  // ln(x / shape)
  bool isExact = false;
};

GammaStart gammaStart(double shape, double z) {
  // Wilson and Hilferty: the cube root is nearly normal.
  const double root = 1 / (3 * std::sqrt(shape));
  const double cubeRoot = 1 - root * root + z * root;
  if (shape >= 1 && cubeRoot > 0.5) return {3 * std::log(cubeRoot)};
  // F = x^shape / Gamma(shape + 1) (1 - x shape / (shape + 1) + ...)
  const double power = DISLNP(z) / shape + logGammaSlope(shape);
  if (power < negligible) return {power - std::log(shape), true};
  // 1 - F = x^(shape - 1) exp(-x) / Gamma(shape) (1 + (shape - 1) / x + ...)
  const double y = std::log(shape) - shape * logGammaSlope(shape) - DISLNP(-z);
  if (shape < 1 && y > 1) {
    const double rest = 1 - shape, u = y - rest * std::log(y);
    return {std::log((y - rest * std::log(u) - std::log1p(rest / (1 + u))) / shape)};
  }
  return {power + std::exp(power) / (shape + 1) - std::log(shape)};
}

// The same for the beta variable with a <= b: ln(x / (1 - x)). Carter's expansion of the logarithm
// of the ratio of two variances; for shapes of the same order.
double balancedBetaStart(double a, double b, double z) {
  const double p = 1 / (2 * a - 1), q = 1 / (2 * b - 1);
  const double h = 2 / (p + q), lambda = (z * z - 3) / 6;
  return std::log(a / b) +
         2 * (z * std::sqrt(h + lambda) / h + (q - p) * (lambda + 5.0 / 6 - 2 / (3 * h)));
}

// For a small beside b >= 1: -ln(1 - x) is nearly a gamma variable.
double skewBetaStart(double a, double b, double z) {
  const double t = a / (b + 0.5 * (a - 1)) * std::exp(gammaStart(a, z).logRatio);
  return t + std::log(-std::expm1(-t));
}

}  // namespace

double betaFromFractile(double a, double b, double z) {
  if (a > b) return -betaFromFractile(b, a, -z);
  double lower = 0, upper = 0;  // ln x and ln(1 - x) where they are far below 0
  if (a < 1.5 || std::abs(z) >= 8) {
    // I = x^a / (a Beta(a, b)) (1 + (1 - b) x a / (a + 1) + ...), and its mirror image.
    lower = DISLNP(z) / a + logBetaSlope(a, b);
    if (lower + std::log1p(b) < negligible) return lower;
    if (b < 1 || z >= 8) upper = DISLNP(-z) / b + logBetaSlope(b, a);
    if (upper + std::log1p(a) < negligible) return -upper;
  }
  const bool isBalanced = a >= 30 || (a >= 1.5 && b < 2 * a);
  const double start = isBalanced      ? balancedBetaStart(a, b, z)
                       : b >= 1        ? skewBetaStart(a, b, z)
                       : lower < upper ? std::min(lower, 0.0)
                                       : std::max(-upper, 0.0);
  const double logFactor = std::log(a / (a + b) * b);
  return solveTail(z, start, [&](double u) {
    const double x = 1 / (1 + std::exp(-u)), y = 1 / (1 + std::exp(u));
    const double w = x * y, second = -(a + b) * w;
    const double logMass = logBinomialMass(a, b, x, y);
    return Point{logIncompleteBeta(x, y, a, b, logMass),
                 logMass + logFactor,
                 {a * y - b * x, second, second * (y - x), second * (1 - 6 * w),
                  second * (1 - 12 * w) * (y - x)}};
  });
}

double gammaFromFractile(double shape, double z) {
  const GammaStart start = gammaStart(shape, z);
  if (start.isExact) return start.logRatio;
  const double logShape = std::log(shape);
  return solveTail(z, start.logRatio, [&](double u) {
    const double x = shape * std::exp(u);
    const double logMass = logPoissonMass(shape, x);
    return Point{
        logIncompleteGamma(shape, x, logMass), logMass + logShape, {shape - x, -x, -x, -x, -x}};
  });
}

LogTails smallGammaTails(double shape, double logarithm) {
  const double lower = shape * (logarithm - logGammaSlope(shape));
  return {lower, logComplement(lower)};
}

double gammaShapeSlope(double shape, double logRatio) {
  const double ratio = std::exp(logRatio), logX = logRatio + std::log(shape);
  const bool isTiny = logX < guard::logTiny;
  const auto tails = [&](double a) {
    return isTiny ? smallGammaTails(a, logRatio + std::log(a)) : logIncompleteGamma(a, a * ratio);
  };
  // Down there x^shape / Gamma(shape + 1) is both F and the mass.
  const double logMass = isTiny ? tails(shape).lower : logPoissonMass(shape, shape * ratio);
  return slopeFromTails(tails(shape * (1 - smallStep)), tails(shape * (1 + smallStep)), smallStep,
                        logMass + std::log(shape));
}

BetaSlopes betaShapeSlopes(double a, double b, double x, double complement) {
  const double t = a + b, rest = b / t;
  const double logDensity = logBinomialMass(a, b, x, complement) + std::log(a * rest);
  const auto tails = [&](double p, double q) { return logIncompleteBeta(x, complement, p, q); };
  // A power of two, because adding it to large shapes rounds nothing.
  const double shift = std::exp2(
      std::floor(std::log2(smallStep * std::min({a, b, std::sqrt(a * rest / (1 + 1 / t))}))));
  const double up = 1 + smallStep, down = 1 - smallStep;
  return {slopeFromTails(tails(a - shift, b + shift), tails(a + shift, b - shift), shift / t,
                         logDensity),
          slopeFromTails(tails(a * down, b * down), tails(a * up, b * up), smallStep, logDensity)};
}

}  // namespace korvelt

// What the routines of several families share: how they end, and formulas of the standard normal
// distribution that only they need.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <initializer_list>
#include <string_view>

#include "distributions/families.h"
#include "numerics/constants.h"
#include "numerics/log_tails.h"

namespace korvelt {

// Whether exp(`logarithm`) is clear of underflow and overflow.
inline bool hasExponential(double logarithm) {
  return logarithm >= guard::logTiny && logarithm <= guard::logHuge;
}

// What scales, rates and shapes must be.
inline bool isPositive(double value) { return value > 0 && value < infinity; }

// ---- Computation parameters (PAR)

inline bool givesCoV(int sequence) {
  return sequence == sequence::meanCoV || sequence == sequence::meanCoVLow ||
         sequence == sequence::meanCoVLimits || sequence == sequence::muCoVLimits;
}

// The standard deviation from a sequence that starts with the mean, and it or the coefficient of
// variation.
inline double deviationOf(int sequence, Values input) {
  return givesCoV(sequence) ? input[1] * std::abs(input[0]) : input[1];
}

// ---- Values (VTZ)

// Ends a value routine with x = bound + distance: -1 where that rounds to the bound, 2 where it is
// no finite number.
inline int valueAtDistance(double bound, double distance, double& x) {
  const double value = bound + distance;
  if (!std::isfinite(value)) return 2;
  x = value;
  return value == bound ? -1 : 0;
}

// ---- Fractiles (ZTV)

// The fractile from ln F(x) and ln(1 - F(x)): the smaller tail has the digits.
inline double fractileOfTails(LogTails tails) {
  return tails.lower < tails.upper ? DISLNI(tails.lower) : -DISLNI(tails.upper);
}

// The same where one of them may be 0. 2: then there is no fractile.
inline int fractileOfTails(LogTails tails, double& z) {
  if (!std::isfinite(tails.lower) || !std::isfinite(tails.upper)) return 2;
  z = fractileOfTails(tails);
  return 0;
}

// The fractile from ln(1 - F(x)) alone, where that keeps its digits next to 0. 2, with a message,
// when F(x) cannot be told from 0. `routine` and `family` are for the message.
[[nodiscard]] int fractileOfUpperTail(double logUpper, std::string_view routine,
                                      std::string_view family, double x, double& z);

// Explains that a value's probability is too close to `limits`, "0.0" or "0.0 or 1.0".
void reportNoFractile(std::string_view routine, std::string_view family, double x,
                      std::string_view limits);

// ---- Density and distribution function (DDI)

// At an x beyond a support that starts at `low`.
int densityOutside(DensityMode mode, double x, double low, DensityResult& result);

// Inside the support: functions without arguments give ln of the density, F and 1 - F; only those
// are called that the mode asks for. 2: the density is beyond what a double holds, and 0 stands
// for it; or one of them is no number.
template <typename LogDensity, typename Lower, typename Upper>
int densityInside(DensityMode mode, DensityResult& result, LogDensity logDensity, Lower lower,
                  Upper upper) {
  if (wantsLower(mode) || wantsUpper(mode)) {
    const double probability = wantsLower(mode) ? lower() : upper();
    if (std::isnan(probability)) return 2;
    result.probability = std::min(probability, 1.0);  // not 1 and a rounding more
  }
  if (!wantsDensity(mode)) return 0;
  const double logarithm = logDensity();
  if (mode == DensityMode::LogDensity) {
    if (!std::isfinite(logarithm)) return 2;
    result.density = logarithm;
    return 0;
  }
  const bool fits = hasExponential(logarithm);
  result.density = fits ? std::exp(logarithm) : 0;
  return fits ? 0 : 2;
}

// ---- Moments (MOM)

struct MomentValues {
  double mean;
  double deviation;
  double skewness;
  double kurtosis;
  double median = 0;
};

// Ends a moment routine that has formulas for all: hands out the wanted one. 2: it is not finite.
int storeMoment(Moment wanted, const MomentValues& moments, double& value);

// The highest power of the variable that a moment other than the median needs.
constexpr int highestPower(Moment moment) { return static_cast<int>(moment) + 1; }

// A moment of x = low + scale y from the moments E[y^k] of the positive variable y, up to the
// highest power that it needs. 3 where their differences would leave too few digits.
int momentOfRaw(Moment moment, const std::array<double, 4>& raw, double low, double scale,
                double& value);

// ---- Derivatives (ZVP)

// dx/dz = phi(z) / f(x). 2: there is no density at x.
inline int slopeFromDensity(DensityRoutine density, Values parameters, double z, double x,
                            double& dxdz) {
  DensityResult result;
  if (density(parameters, DensityMode::LogDensity, x, result) != 0) return 2;
  dxdz = std::exp(logNormalDensity(z) - result.density);
  return 0;
}

// Ends a derivative routine: hands out those to the wanted positions from those to all values of
// the sequence.
inline int storeDerivatives(std::initializer_list<double> toInput, std::span<const int> positions,
                            std::span<double> dxdp) {
  for (std::size_t k = 0; k < positions.size(); ++k) {
    const std::size_t i = positions[k] - 1;
    if (i < toInput.size()) dxdp[k] = toInput.begin()[i];
  }
  return 0;
}

// Turns the derivatives to mean and standard deviation into those to the two first values of the
// sequence, where that gives the coefficient of variation.
inline void deriveToCoV(const DerivativePoint& at, double& toMean, double& toDeviation) {
  if (!givesCoV(at.sequence)) return;
  toMean += toDeviation * std::copysign(at.input[1], at.input[0]);
  toDeviation *= std::abs(at.input[0]);
}

// ---- The standard normal distribution

// The h with 2 Phi(-h) = Phi(-z), which keeps its digits next to 0.
inline double halfNormalFractile(double z) {
  return z > 0 ? -DISLNI(DISLNP(-z) - ln2) : fractileAroundMedian(0.5 * normalProbability(z));
}

// The derivative of -DISLLP: how fast -ln Phi(z) falls, relative to itself.
inline double slopeOfDISLLP(double z) {
  return z > 37 ? DISMRT(-z) : DISMRT(z) / -DISLNP(z);  // up there -ln Phi(z) is 1 - Phi(z)
}

// ---- Logarithms that neither overflow nor lose the digits of small numbers

// ln(1 + exp(t))
inline double logOnePlusExp(double t) {
  return t > 0 ? t + std::log1p(std::exp(-t)) : std::log1p(std::exp(t));
}

// ln(exp(v) - 1) and ln(1 - exp(-v)) for v = exp(logV).
inline double logExpMinusOne(double logV) {
  if (logV < -40) return logV;
  const double v = std::exp(logV);
  return v + logComplement(-v);
}
inline double logOneMinusExp(double logV) {
  return logV < -40 ? logV : logComplement(-std::exp(logV));
}

}  // namespace korvelt

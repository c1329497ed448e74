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

// Ends a value routine with x = bound + distance. There is no value where that is not finite.
inline ValuePlace valueAtDistance(double bound, double distance, double& x) {
  const double value = bound + distance;
  if (!std::isfinite(value)) return ValuePlace::None;
  x = value;
  return value == bound ? ValuePlace::OnBound : ValuePlace::Inside;
}

// ---- Fractiles (ZTV)

// The fractile from ln F(x) and ln(1 - F(x)): the smaller tail has the digits.
inline double fractileOfTails(LogTails tails) {
  return tails.lower < tails.upper ? DISLNI(tails.lower) : -DISLNI(tails.upper);
}

// The same where one of them may be 0: then there is no fractile.
inline Status fractileOfTails(LogTails tails, double& z) {
  if (!std::isfinite(tails.lower) || !std::isfinite(tails.upper)) return Status::Failed;
  z = fractileOfTails(tails);
  return Status::Ok;
}

// The fractile from ln(1 - F(x)) alone, where that keeps its digits next to 0. Fails, with a
// message, when F(x) cannot be told from 0. `routine` and `family` are for the message.
Status fractileOfUpperTail(double logUpper, std::string_view routine, std::string_view family,
                           double x, double& z);

// Explains that a value's probability is too close to `limits`, "0.0" or "0.0 or 1.0".
void reportNoFractile(std::string_view routine, std::string_view family, double x,
                      std::string_view limits);

// ---- Density and distribution function (DDI)

// At an x beyond a support that starts at `low`.
Status densityOutside(DensityMode mode, double x, double low, DensityResult& result);

// Inside the support: functions without arguments give ln of the density, F and 1 - F; only those
// are called that the mode asks for. Fails where the density is beyond what a double holds, and 0
// stands for it; or where one of them is no number.
template <typename LogDensity, typename Lower, typename Upper>
Status densityInside(DensityMode mode, DensityResult& result, LogDensity logDensity, Lower lower,
                     Upper upper) {
  if (wantsLower(mode) || wantsUpper(mode)) {
    const double probability = wantsLower(mode) ? lower() : upper();
    if (std::isnan(probability)) return Status::Failed;
    result.probability = std::min(probability, 1.0);  // not 1 and a rounding more
  }
  if (!wantsDensity(mode)) return Status::Ok;
  const double logarithm = logDensity();
  if (mode == DensityMode::LogDensity) {
    if (!std::isfinite(logarithm)) return Status::Failed;
    result.density = logarithm;
    return Status::Ok;
  }
  const bool fits = hasExponential(logarithm);
  result.density = fits ? std::exp(logarithm) : 0;
  return fits ? Status::Ok : Status::Failed;
}

// ---- Moments (MOM)

struct MomentValues {
  double mean;
  double deviation;
  double skewness;
  double kurtosis;
  std::optional<double> median = {};
};

// Ends a moment routine that has formulas for all, or for all but the median.
std::optional<double> momentFrom(Moment wanted, const MomentValues& moments);

// The highest power of the variable that a moment other than the median needs.
constexpr int highestPower(Moment moment) { return static_cast<int>(moment) + 1; }

// A moment of x = low + scale y from the moments E[y^k] of the positive variable y, up to the
// highest power that it needs. Nothing where their differences would leave too few digits.
std::optional<double> momentOfRaw(Moment moment, const std::array<double, 4>& raw, double low,
                                  double scale);

// ---- Derivatives (ZVP)

// dx/dz = phi(z) / f(x), where there is a density at x.
inline Status slopeFromDensity(DensityRoutine density, Values parameters, double z, double x,
                               double& dxdz) {
  DensityResult result;
  if (density(parameters, DensityMode::LogDensity, x, result) != Status::Ok) return Status::Failed;
  dxdz = std::exp(logNormalDensity(z) - result.density);
  return Status::Ok;
}

// Ends a derivative routine: hands out those to the wanted positions from those to all values of
// the sequence.
inline Status storeDerivatives(std::initializer_list<double> toInput,
                               std::span<const int> positions, std::span<double> dxdp) {
  for (std::size_t k = 0; k < positions.size(); ++k) {
    const std::size_t i = positions[k] - 1;
    if (i < toInput.size()) dxdp[k] = toInput.begin()[i];
  }
  return Status::Ok;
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

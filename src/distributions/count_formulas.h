// What the families of counts 0, 1, 2, ... share.
#pragma once

#include <algorithm>

#include "distributions/family_formulas.h"

namespace korvelt {

// A value just beside a count, 1e-6 below to 1e-5 above, means that count; others lie between two.
inline double countAt(double x) { return std::floor(x + 1e-6); }
inline bool isCount(double x) { return std::abs(x - countAt(x)) < 1e-5; }

// The smallest count that the fractile z does not exceed: F(k) >= Phi(z), decided by the smaller
// tail and with room for rounding, so that a count that was turned into its fractile comes back.
// The search starts where Cornish and Fisher's expansion in the moments puts the count; `tails(k)`
// are ln F(k) and ln(1 - F(k)).
template <typename Tails>
ValuePlace countFromFractile(double z, double mean, double deviation, double skewness, double last,
                             Tails tails, double& x) {
  constexpr double rounding = 1e-12;
  const double u = std::clamp(z, -40.0, 40.0);
  const double start = mean + deviation * (u + skewness * (u * u - 1) / 6) - 0.5;
  const double wanted = DISLNP(-std::abs(z));
  double below = -1, reached = last;
  double k = std::min({std::max(0.0, std::ceil(start)), last, 1e300});  // not -0
  // Out from the start in growing steps until the count lies between two others, then halving.
  for (double step = std::max(1.0, k * 1e-15); reached - below > 1; step *= 2) {
    const LogTails logarithms = tails(k);
    if (std::isnan(logarithms.lower)) return ValuePlace::None;
    const bool isReached =
        z <= 0 ? logarithms.lower >= wanted - rounding : logarithms.upper <= wanted + rounding;
    (isReached ? reached : below) = k;
    double next = isReached ? k - step : k + step;
    if (!(next > below && next < reached)) next = std::floor(below + 0.5 * (reached - below));
    if (!(next > below && next < reached)) break;  // also where doubles are coarser than counts
    k = next;
  }
  if (!std::isfinite(reached)) return ValuePlace::None;
  x = reached;
  return ValuePlace::Inside;
}

// Mass and distribution function, from functions of the count.
template <typename LogMass, typename Tails>
Status densityOfCounts(DensityMode mode, double x, double last, LogMass logMass, Tails tails,
                       DensityResult& result) {
  if (std::isnan(x)) return Status::Failed;
  const double k = countAt(x);
  if (k < 0 || k > last || std::isinf(x)) return densityOutside(mode, x, 0, result);
  const double logarithm = isCount(x) ? logMass(k) : -infinity;
  if (mode == DensityMode::LogDensity) {
    if (!std::isfinite(logarithm)) return Status::Failed;
    result.density = logarithm;
    return Status::Ok;
  }
  if (wantsDensity(mode)) result.density = std::exp(logarithm);
  if (mode == DensityMode::Density) return Status::Ok;
  const double probability = std::exp(wantsLower(mode) ? tails(k).lower : tails(k).upper);
  if (std::isnan(probability)) return Status::Failed;
  result.probability = std::min(probability, 1.0);
  return Status::Ok;
}

}  // namespace korvelt

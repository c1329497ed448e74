// What the density routines of the families have in common: which of the results a mode asks for,
// and how they follow from logarithms.
#pragma once

#include <cmath>

#include "distributions/standard_normal.h"
#include "numerics/constants.h"
#include "numerics/log_tails.h"

namespace korvelt {

constexpr bool wantsDensity(DensityMode mode) {
  return mode != DensityMode::lower && mode != DensityMode::upper;
}
constexpr bool wantsLower(DensityMode mode) {
  return mode == DensityMode::lower || mode == DensityMode::densityAndLower;
}
constexpr bool wantsUpper(DensityMode mode) {
  return mode == DensityMode::upper || mode == DensityMode::densityAndUpper;
}

// The answer where there is no density: below or above the support. 0; 2: its logarithm is wanted.
inline int densityOutside(DensityMode mode, bool above, DensityResult& result) {
  if (mode == DensityMode::logDensity) return 2;
  if (wantsDensity(mode)) result.density = 0;
  if (wantsLower(mode)) result.probability = above ? 1 : 0;
  if (wantsUpper(mode)) result.probability = above ? 0 : 1;
  if (mode == DensityMode::densityAndLogLower) result.probability = above ? 0 : -guard::huge;
  if (mode == DensityMode::densityAndLogUpper) result.probability = above ? -guard::huge : 0;
  return 0;
}

// The answer from ln f, and from a function that gives the logarithms of F and 1 - F as LogTails
// and is called only when one of them is wanted. 0; 2: the density is beyond the range of doubles.
template <typename Tails>
int densityFromLogarithms(DensityMode mode, double logDensity, Tails tails, DensityResult& result) {
  if (mode == DensityMode::logDensity) {
    if (!std::isfinite(logDensity)) return 2;
    result.density = logDensity;
    return 0;
  }
  if (wantsDensity(mode)) {
    if (!(logDensity >= guard::logTiny && logDensity <= guard::logHuge)) {
      result.density = 0;
      return 2;
    }
    result.density = std::exp(logDensity);
    if (mode == DensityMode::density) return 0;
  }
  const LogTails logarithms = tails();
  if (mode == DensityMode::densityAndLogLower) {
    result.probability = logarithms.lower;
  } else if (mode == DensityMode::densityAndLogUpper) {
    result.probability = logarithms.upper;
  } else {
    result.probability = std::exp(wantsLower(mode) ? logarithms.lower : logarithms.upper);
  }
  return std::isnan(result.probability) ? 2 : 0;
}

}  // namespace korvelt

#include "physics/sn/weibull_fit.h"

#include <cmath>

#include "base/refusal.h"
#include "numerics/powers.h"

namespace korvelt {

Status STRF3P(const std::array<FractileLevel, 3>& levels, UncertainWeibull& fit) {
  // The fractile of a Weibull distribution is a line on Weibull paper: ln s = ln A + x / B with
  // x = ln(-ln(1 - p)). Here it is normally distributed at every level; `median` is where its index
  // is 0, linear in ln s.
  std::array<double, 3> x{}, median{};
  for (int k = 0; k < 3; ++k) {
    const auto& [probability, range, index] = levels[k];
    x[k] = std::log(-std::log1p(-probability));
    median[k] =
        std::log(range[0]) + std::log(range[1] / range[0]) * index[0] / (index[0] - index[1]);
    if (!std::isfinite(median[k]) || !std::isfinite(x[k])) {
      return refuse("The reliability index does not change with the stress at probability:",
                    probability);
    }
  }
  const double meanX = (x[0] + x[1] + x[2]) / 3;
  const double meanMedian = (median[0] + median[1] + median[2]) / 3;
  double covariance = 0, variance = 0;
  for (int k = 0; k < 3; ++k) {
    covariance += (x[k] - meanX) * (median[k] - meanMedian);
    variance += square(x[k] - meanX);
  }
  if (!(variance > 0)) return refuse("The probability levels of the fit must differ");
  UncertainWeibull made;
  made.meanInverseB = covariance / variance;
  made.meanLnA = meanMedian - made.meanInverseB * meanX;

  // The variance of ln s at each level.
  std::array<double, 3> spread{};
  for (int k = 0; k < 3; ++k) {
    const auto& [probability, range, index] = levels[k];
    spread[k] = square(std::log(range[1] / range[0]) / (index[1] - index[0]));
  }

  // It is Var(ln A) + x^2 Var(1/B) + 2 x Cov. The covariance falls out of each two neighbours.
  const double low = (spread[0] * x[1] - spread[1] * x[0]) / (x[1] - x[0]);
  const double high = (spread[1] * x[2] - spread[2] * x[1]) / (x[2] - x[1]);
  const double varianceInverseB = (low - high) / (x[1] * (x[2] - x[0]));
  const double varianceLnA = low + x[0] * x[1] * varianceInverseB;
  made.correlation = (spread[1] - varianceLnA - square(x[1]) * varianceInverseB) /
                     (2 * x[1] * std::sqrt(varianceLnA) * std::sqrt(varianceInverseB));
  constexpr double least = 1e-3;  // part of 1/B that indices can tell of
  if (varianceLnA > 0 && varianceInverseB > square(least * made.meanInverseB) &&
      std::abs(made.correlation) <= 1) {
    made.deviationLnA = std::sqrt(varianceLnA);
    made.deviationInverseB = std::sqrt(varianceInverseB);
  } else {  // no such split: all uncertainty goes into ln A
    made.deviationLnA = std::sqrt((spread[0] + spread[1] + spread[2]) / 3);
    made.deviationInverseB = 0;
    made.correlation = 0;
  }
  fit = made;
  return Status::Ok;
}

}  // namespace korvelt

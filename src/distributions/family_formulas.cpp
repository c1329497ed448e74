#include "distributions/family_formulas.h"

#include "base/messages.h"

namespace korvelt {

int fractileOfUpperTail(double logUpper, std::string_view routine, std::string_view family,
                        double x, double& z) {
  if (!(logUpper < -guard::tiny)) {
    reportNoFractile(routine, family, x, "0.0");
    return 2;
  }
  z = -DISLNI(logUpper);
  return 0;
}

void reportNoFractile(std::string_view routine, std::string_view family, double x,
                      std::string_view limits) {
  MSGPUT("Error from");
  MSGTXT(1, routine);
  MSGTXT(0, ": The");
  MSGTXT(1, family);
  MSGTXT(1, "distribution fractile");
  MSGDBL(1, x, 4);
  MSGTXT(1, "yields a probability too close to");
  MSGTXT(1, limits);
  MSGTXT(1, "so that the corresponding standard normal fractile cannot be calculated.");
  MSGUSE(2);
}

int densityOutside(DensityMode mode, double x, double low, DensityResult& result) {
  if (std::isnan(x) || mode == DensityMode::LogDensity) return 2;
  if (wantsLower(mode))
    result.probability = x > low ? 1 : 0;
  else if (wantsUpper(mode))
    result.probability = x > low ? 0 : 1;
  if (wantsDensity(mode)) result.density = 0;
  return 0;
}

int storeMoment(Moment wanted, const MomentValues& moments, double& value) {
  const auto [mean, deviation, skewness, kurtosis, median] = moments;
  const double found = wanted == Moment::Mean        ? mean
                       : wanted == Moment::Deviation ? deviation
                       : wanted == Moment::Skewness  ? skewness
                       : wanted == Moment::Kurtosis  ? kurtosis
                                                     : median;
  if (!std::isfinite(found)) return 2;
  value = found;
  return 0;
}

int momentOfRaw(Moment moment, const std::array<double, 4>& raw, double low, double scale,
                double& value) {
  const auto [m1, m2, m3, m4] = raw;
  if (moment == Moment::Mean) {
    value = low + scale * m1;
    return std::isfinite(value) ? 0 : 2;
  }
  const double variance = m2 - m1 * m1;
  constexpr double least = 1e-6;  // of what is subtracted: ten digits remain
  if (!(variance > least * m2 && variance < infinity)) return 3;
  const double deviation = std::sqrt(variance);
  switch (moment) {
    case Moment::Deviation:
      value = scale * deviation;
      return 0;
    case Moment::Skewness:
      if (!(variance * deviation > least * m3)) return 3;
      value = (m3 - 3 * m1 * m2 + 2 * m1 * m1 * m1) / (variance * deviation);
      return 0;
    case Moment::Kurtosis:
      if (!(variance * variance > least * m4)) return 3;
      value = (m4 - m1 * (4 * m3 - m1 * (6 * m2 - 3 * m1 * m1))) / (variance * variance);
      return 0;
    default:
      return 3;
  }
}

}  // namespace korvelt

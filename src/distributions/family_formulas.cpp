#include "distributions/family_formulas.h"

#include "base/messages.h"

namespace korvelt {

Status fractileOfUpperTail(double logUpper, std::string_view routine, std::string_view family,
                           double x, double& z) {
  if (!(logUpper < -guard::tiny)) {
    reportNoFractile(routine, family, x, "0.0");
    return Status::Failed;
  }
  z = -DISLNI(logUpper);
  return Status::Ok;
}

void reportNoFractile(std::string_view routine, std::string_view family, double x,
                      std::string_view limits) {
  say(Level::Warning, "Error from", std::string(routine) + ": The", family, "distribution fractile",
      CSDBLT(x, 4), "yields a probability too close to", limits,
      "so that the corresponding standard normal fractile cannot be calculated.");
}

Status densityOutside(DensityMode mode, double x, double low, DensityResult& result) {
  if (std::isnan(x) || mode == DensityMode::LogDensity) return Status::Failed;
  if (wantsLower(mode))
    result.probability = x > low ? 1 : 0;
  else if (wantsUpper(mode))
    result.probability = x > low ? 0 : 1;
  if (wantsDensity(mode)) result.density = 0;
  return Status::Ok;
}

std::optional<double> momentFrom(Moment wanted, const MomentValues& moments) {
  switch (wanted) {
    case Moment::Mean:
      return moments.mean;
    case Moment::Deviation:
      return moments.deviation;
    case Moment::Skewness:
      return moments.skewness;
    case Moment::Kurtosis:
      return moments.kurtosis;
    case Moment::Median:
      break;
  }
  return moments.median;
}

std::optional<double> momentOfRaw(Moment moment, const std::array<double, 4>& raw, double low,
                                  double scale) {
  const auto [m1, m2, m3, m4] = raw;
  if (moment == Moment::Mean) return low + scale * m1;
  const double variance = m2 - m1 * m1;
  constexpr double least = 1e-6;  // of what is subtracted: ten digits remain
  if (!(variance > least * m2 && variance < infinity)) return {};
  const double deviation = std::sqrt(variance);
  switch (moment) {
    case Moment::Deviation:
      return scale * deviation;
    case Moment::Skewness:
      if (!(variance * deviation > least * m3)) return {};
      return (m3 - 3 * m1 * m2 + 2 * m1 * m1 * m1) / (variance * deviation);
    case Moment::Kurtosis:
      if (!(variance * variance > least * m4)) return {};
      return (m4 - m1 * (4 * m3 - m1 * (6 * m2 - 3 * m1 * m1))) / (variance * variance);
    default:
      return {};
  }
}

}  // namespace korvelt

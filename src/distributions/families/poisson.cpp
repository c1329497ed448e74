#include "distributions/count_formulas.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/point_masses.h"

namespace korvelt {

namespace {

// F(k) is the probability that a gamma variable with the shape k + 1 exceeds the mean.
LogTails tailsAt(double mean, double k) {
  const auto [lower, upper] = logIncompleteGamma(k + 1, mean);
  return {upper, lower};
}

}  // namespace

Status POIPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::mean) return Status::Failed;
  if (!isPositive(input[0])) return Status::Failed;
  parameters = ValueList(input);
  return Status::Ok;
}

ValuePlace POIVTZ(Values parameters, double z, double& x) {
  const double mean = parameters[0];
  if (!isPositive(mean)) return ValuePlace::None;
  if (!std::isfinite(z)) return ValuePlace::None;
  return countFromFractile(
      z, mean, std::sqrt(mean), 1 / std::sqrt(mean), infinity,
      [&](double k) { return tailsAt(mean, k); }, x);
}

Status POIZTV(Values parameters, double x, double& z) {
  const double mean = parameters[0];
  if (!isPositive(mean) || !(x >= 0 && x < infinity)) return Status::Failed;
  return fractileOfTails(tailsAt(mean, countAt(x)), z);
}

Status POIDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const double mean = parameters[0];
  if (!isPositive(mean)) return Status::Failed;
  return densityOfCounts(
      mode, x, infinity, [&](double k) { return logPoissonMass(k, mean); },
      [&](double k) { return tailsAt(mean, k); }, result);
}

std::optional<double> POIMOM(Values parameters, Moment moment) {
  const double mean = parameters[0];
  if (!isPositive(mean)) return notANumber;
  return momentFrom(moment, {.mean = mean,
                             .deviation = std::sqrt(mean),
                             .skewness = 1 / std::sqrt(mean),
                             .kurtosis = 3 + 1 / mean});
}

}  // namespace korvelt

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

int POIPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::mean) return 2;
  if (!isPositive(input[0])) return 1;
  parameters = ValueList(input);
  return 0;
}

int POIVTZ(Values parameters, double z, double& x) {
  const double mean = parameters[0];
  if (!isPositive(mean)) return 1;
  if (!std::isfinite(z)) return 2;
  return countFromFractile(
      z, mean, std::sqrt(mean), 1 / std::sqrt(mean), infinity,
      [&](double k) { return tailsAt(mean, k); }, x);
}

int POIZTV(Values parameters, double x, double& z) {
  const double mean = parameters[0];
  if (!isPositive(mean) || !(x >= 0 && x < infinity)) return 1;
  return fractileOfTails(tailsAt(mean, countAt(x)), z);
}

int POIDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const double mean = parameters[0];
  if (!isPositive(mean)) return 1;
  return densityOfCounts(
      mode, x, infinity, [&](double k) { return logPoissonMass(k, mean); },
      [&](double k) { return tailsAt(mean, k); }, result);
}

int POIMOM(Values parameters, Moment moment, double& value) {
  const double mean = parameters[0];
  if (!isPositive(mean)) return 1;
  if (moment == Moment::Median) return 3;
  return storeMoment(moment,
                     {.mean = mean,
                      .deviation = std::sqrt(mean),
                      .skewness = 1 / std::sqrt(mean),
                      .kurtosis = 3 + 1 / mean},
                     value);
}

}  // namespace korvelt

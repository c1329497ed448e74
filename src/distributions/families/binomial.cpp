// The number of successes in n trials with the same probability.
#include "distributions/count_formulas.h"
#include "numerics/incomplete_beta.h"
#include "numerics/point_masses.h"

namespace korvelt {

namespace {

struct Parameters {
  double n;
  double probability;

  explicit Parameters(Values values) : n(std::round(values[0])), probability(values[1]) {}
  bool areUsable() const { return isPositive(n) && probability > 0 && probability < 1; }
  double failure() const { return 1 - probability; }
  double mean() const { return n * probability; }
  double deviation() const { return std::sqrt(mean() * failure()); }
  double skewness() const { return (failure() - probability) / deviation(); }
  LogTails tails(double k) const {
    if (k >= n) return {0, -infinity};
    return logIncompleteBeta(failure(), probability, n - k, k + 1);
  }
};

}  // namespace

ValuePlace BINVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  if (std::isnan(z)) return ValuePlace::None;
  return countFromFractile(
      z, p.mean(), p.deviation(), p.skewness(), p.n, [&](double k) { return p.tails(k); }, x);
}

Status BINZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x >= 0 && x <= p.n)) return Status::Failed;
  return fractileOfTails(p.tails(countAt(x)), z);
}

Status BINDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  return densityOfCounts(
      mode, x, p.n,
      [&](double k) { return logBinomialMass(k, p.n - k, p.probability, p.failure()); },
      [&](double k) { return p.tails(k); }, result);
}

std::optional<double> BINMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(moment, {.mean = p.mean(),
                             .deviation = p.deviation(),
                             .skewness = p.skewness(),
                             .kurtosis = 3 - 6 / p.n + 1 / (p.mean() * p.failure())});
}

}  // namespace korvelt

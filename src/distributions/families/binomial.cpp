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

int BINVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (std::isnan(z)) return 2;
  return countFromFractile(
      z, p.mean(), p.deviation(), p.skewness(), p.n, [&](double k) { return p.tails(k); }, x);
}

int BINZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x >= 0 && x <= p.n)) return 1;
  return fractileOfTails(p.tails(countAt(x)), z);
}

int BINDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  return densityOfCounts(
      mode, x, p.n,
      [&](double k) { return logBinomialMass(k, p.n - k, p.probability, p.failure()); },
      [&](double k) { return p.tails(k); }, result);
}

int BINMOM(Values parameters, Moment moment, double& value) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (moment == Moment::Median) return 3;
  return storeMoment(moment,
                     {.mean = p.mean(),
                      .deviation = p.deviation(),
                      .skewness = p.skewness(),
                      .kurtosis = 3 - 6 / p.n + 1 / (p.mean() * p.failure())},
                     value);
}

}  // namespace korvelt

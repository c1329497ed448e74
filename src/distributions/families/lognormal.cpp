// ln(x - low) is normally distributed with mean mu and standard deviation sigma.
#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double sigma;
  double mu;
  double low;

  explicit Parameters(Values values) : sigma(values[0]), mu(values[1]), low(values[2]) {}
  bool areUsable() const { return isPositive(sigma); }
  double distance(double z) const { return std::exp(sigma * z + mu); }
};

}  // namespace

Status LGNPAR(int sequence, Values input, ValueList& parameters) {
  double sigma = input[0], mu = input[1];
  const double low = input[2];
  if (sequence == sequence::meanDeviationLow || sequence == sequence::meanCoVLow) {
    const double mean = input[0] - low, deviation = deviationOf(sequence, input);
    if (!isPositive(mean) || !isPositive(deviation)) return Status::Failed;
    const double cov = deviation / mean;
    const double variance = std::log1p(cov * cov);
    sigma = std::sqrt(variance);
    mu = std::log(mean) - variance / 2;
  } else if (sequence != sequence::sigmaMuLow) {
    return Status::Failed;
  }
  if (!isPositive(sigma)) return Status::Failed;
  parameters = {sigma, mu, low};
  return Status::Ok;
}

ValuePlace LGNVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  return valueAtDistance(p.low, p.distance(z), x);
}

Status LGNZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  z = (std::log(x - p.low) - p.mu) / p.sigma;
  return Status::Ok;
}

Status LGNDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double logDistance = std::log(x - p.low);
  const double z = (logDistance - p.mu) / p.sigma;
  return densityInside(
      mode, result, [&] { return logNormalDensity(z) - std::log(p.sigma) - logDistance; },
      [&] { return normalProbability(z); }, [&] { return normalProbability(-z); });
}

std::optional<double> LGNMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  const double variance = p.sigma * p.sigma;  // of the logarithm
  const double mean = std::exp(p.mu + variance / 2);
  const double u = std::expm1(variance), w = u + 1;
  return momentFrom(moment,
                    {.mean = p.low + mean,
                     .deviation = mean * std::sqrt(u),
                     .skewness = (2 + w) * std::sqrt(u),
                     .kurtosis = 3 + u * (16 + u * (15 + u * (6 + u))),  // w^4 + 2 w^3 + 3 w^2 - 3
                     .median = p.low + std::exp(p.mu)});
}

Status LGNZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  const double distance = p.distance(at.z);
  if (dxdz) *dxdz = p.sigma * distance;
  if (positions.empty()) return Status::Ok;
  if (at.sequence == sequence::sigmaMuLow)
    return storeDerivatives({distance * at.z, distance, 1}, positions, dxdp);
  // x - low = mean exp(sigma z - sigma^2 / 2), where mean counts from low.
  const double mean = at.input[0] - p.low;
  const double cov = deviationOf(at.sequence, at.input) / mean;
  const double toCov = distance * (at.z / p.sigma - 1) * cov / (1 + cov * cov);
  double toMean = (distance - toCov * cov) / mean, toDeviation = toCov / mean;
  const double toLow = 1 - toMean;
  deriveToCoV(at, toMean, toDeviation);
  return storeDerivatives({toMean, toDeviation, toLow}, positions, dxdp);
}

}  // namespace korvelt

// The upper half of a normal distribution around low: F(x) = 2 Phi((x - low) / sigma) - 1
#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double sigma;
  double low;

  explicit Parameters(Values values) : sigma(values[0]), low(values[1]) {}
  bool areUsable() const { return isPositive(sigma); }
};

}  // namespace

int ONSPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[1];
  double sigma = input[0];
  if (sequence == sequence::meanLow)
    sigma = (input[0] - low) * sqrtHalfPi;
  else if (sequence != sequence::sigmaLow)
    return 2;
  if (!isPositive(sigma)) return 1;
  parameters = {sigma, low};
  return 0;
}

int ONSVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  return valueAtDistance(p.low, p.sigma * halfNormalFractile(z), x);
}

int ONSZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return 1;
  const double distance = (x - p.low) / p.sigma;
  const double lower = std::erf(distance / std::numbers::sqrt2);
  if (!(lower > 0)) return 2;
  z = fractileOfTails({std::log(lower), DISLNP(-distance) + ln2});
  return 0;
}

int ONSDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double distance = (x - p.low) / p.sigma;
  return densityInside(
      mode, result, [&] { return ln2 + logNormalDensity(distance) - std::log(p.sigma); },
      [&] { return std::erf(distance / std::numbers::sqrt2); },
      [&] { return std::erfc(distance / std::numbers::sqrt2); });
}

int ONSMOM(Values parameters, Moment moment, double& value) {
  using std::numbers::pi;
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  return storeMoment(moment,
                     {.mean = p.low + p.sigma / sqrtHalfPi,
                      .deviation = p.sigma * std::sqrt(1 - 2 / pi),
                      .skewness = (4 - pi) * std::numbers::sqrt2 / std::pow(pi - 2, 1.5),
                      .kurtosis = ((3 * pi - 4) * pi - 12) / ((pi - 2) * (pi - 2)),
                      .median = p.low + p.sigma * halfNormalFractile(0)},
                     value);
}

int ONSZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
           std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return 1;
  const double distance = halfNormalFractile(at.z);
  if (dxdz) *dxdz = 0.5 * p.sigma * std::exp(0.5 * (distance - at.z) * (distance + at.z));
  if (at.sequence == sequence::sigmaLow) return storeDerivatives({distance, 1}, positions, dxdp);
  const double inMeans = distance * sqrtHalfPi;
  return storeDerivatives({inMeans, 1 - inMeans}, positions, dxdp);
}

}  // namespace korvelt

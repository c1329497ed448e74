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

Status ONSPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[1];
  double sigma = input[0];
  if (sequence == sequence::meanLow)
    sigma = (input[0] - low) * sqrtHalfPi;
  else if (sequence != sequence::sigmaLow)
    return Status::Failed;
  if (!isPositive(sigma)) return Status::Failed;
  parameters = {sigma, low};
  return Status::Ok;
}

ValuePlace ONSVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  return valueAtDistance(p.low, p.sigma * halfNormalFractile(z), x);
}

Status ONSZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  const double distance = (x - p.low) / p.sigma;
  const double lower = std::erf(distance / std::numbers::sqrt2);
  if (!(lower > 0)) return Status::Failed;
  z = fractileOfTails({std::log(lower), DISLNP(-distance) + ln2});
  return Status::Ok;
}

Status ONSDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double distance = (x - p.low) / p.sigma;
  return densityInside(
      mode, result, [&] { return ln2 + logNormalDensity(distance) - std::log(p.sigma); },
      [&] { return std::erf(distance / std::numbers::sqrt2); },
      [&] { return std::erfc(distance / std::numbers::sqrt2); });
}

std::optional<double> ONSMOM(Values parameters, Moment moment) {
  using std::numbers::pi;
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(moment, {.mean = p.low + p.sigma / sqrtHalfPi,
                             .deviation = p.sigma * std::sqrt(1 - 2 / pi),
                             .skewness = (4 - pi) * std::numbers::sqrt2 / std::pow(pi - 2, 1.5),
                             .kurtosis = ((3 * pi - 4) * pi - 12) / ((pi - 2) * (pi - 2)),
                             .median = p.low + p.sigma * halfNormalFractile(0)});
}

Status ONSZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  const double distance = halfNormalFractile(at.z);
  if (dxdz) *dxdz = 0.5 * p.sigma * std::exp(0.5 * (distance - at.z) * (distance + at.z));
  if (at.sequence == sequence::sigmaLow) return storeDerivatives({distance, 1}, positions, dxdp);
  const double inMeans = distance * sqrtHalfPi;
  return storeDerivatives({inMeans, 1 - inMeans}, positions, dxdp);
}

}  // namespace korvelt

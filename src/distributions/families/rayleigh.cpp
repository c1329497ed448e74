// F(x) = 1 - exp(-((x - low) / theta)^2 / 2)
#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double theta;
  double low;

  explicit Parameters(Values values) : theta(values[0]), low(values[1]) {}
  bool areUsable() const { return isPositive(theta); }
  // (x - low) / theta
  static double distanceInThetas(double z) { return std::exp(0.5 * (ln2 + DISLLP(-z))); }
};

}  // namespace

Status RAYPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[1];
  double theta = input[0];
  if (sequence == sequence::meanLow)
    theta = (input[0] - low) / sqrtHalfPi;
  else if (sequence != sequence::thetaLow)
    return Status::Failed;
  if (!isPositive(theta)) return Status::Failed;
  parameters = {theta, low};
  return Status::Ok;
}

ValuePlace RAYVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  return valueAtDistance(p.low, p.theta * p.distanceInThetas(z), x);
}

Status RAYZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  const double distance = (x - p.low) / p.theta;
  return fractileOfUpperTail(-0.5 * distance * distance, "RAYZTV", "Rayleigh", x, z);
}

Status RAYDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double distance = (x - p.low) / p.theta;
  const double logUpper = -0.5 * distance * distance;
  return densityInside(
      mode, result, [&] { return logUpper + std::log(distance) - std::log(p.theta); },
      [&] { return -std::expm1(logUpper); }, [&] { return std::exp(logUpper); });
}

std::optional<double> RAYMOM(Values parameters, Moment moment) {
  using std::numbers::pi;
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(moment, {.mean = p.low + p.theta * sqrtHalfPi,
                             .deviation = p.theta * std::sqrt(2 - pi / 2),
                             .skewness = 2 * (pi - 3) * sqrtPi / std::pow(4 - pi, 1.5),
                             .kurtosis = (32 - 3 * pi * pi) / ((4 - pi) * (4 - pi)),
                             .median = p.low + p.theta * std::sqrt(2 * ln2)});
}

Status RAYZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  const double distance = p.distanceInThetas(at.z);
  if (dxdz) *dxdz = 0.5 * p.theta * distance * slopeOfDISLLP(-at.z);
  if (at.sequence == sequence::thetaLow) return storeDerivatives({distance, 1}, positions, dxdp);
  const double inMeans = distance / sqrtHalfPi;
  return storeDerivatives({inMeans, 1 - inMeans}, positions, dxdp);
}

}  // namespace korvelt

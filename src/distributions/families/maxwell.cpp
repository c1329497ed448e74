// ((x - low) / theta)^2 is a gamma variable with the shape 3/2.
#include "distributions/family_formulas.h"
#include "distributions/standard_variables.h"
#include "numerics/incomplete_gamma.h"

namespace korvelt {

namespace {

constexpr double shape = 1.5;

struct Parameters {
  double theta;
  double low;

  explicit Parameters(Values values) : theta(values[0]), low(values[1]) {}
  bool areUsable() const { return isPositive(theta); }
};

// Both tails at y = (x - low) / theta, also where its square underflows.
LogTails tailsAt(double y) {
  if (y < 1e-100) return smallGammaTails(shape, 2 * std::log(y));
  return logIncompleteGamma(shape, y * y);
}

}  // namespace

Status MXWPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[1];
  double theta = input[0];
  if (sequence == sequence::meanLow)
    theta = (theta - low) * sqrtPi / 2;
  else if (sequence != sequence::thetaLow)
    return Status::Failed;
  if (!isPositive(theta)) return Status::Failed;
  parameters = {theta, low};
  return Status::Ok;
}

ValuePlace MXWVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double y = std::sqrt(shape) * std::exp(0.5 * gammaFromFractile(shape, z));
  return valueAtDistance(p.low, p.theta * y, x);
}

Status MXWZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  return fractileOfTails(tailsAt((x - p.low) / p.theta), z);
}

Status MXWDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double y = (x - p.low) / p.theta;
  return densityInside(
      mode, result, [&] { return 2 * std::log(y) + std::log(4 / (sqrtPi * p.theta)) - y * y; },
      [&] { return std::exp(tailsAt(y).lower); }, [&] { return std::exp(tailsAt(y).upper); });
}

std::optional<double> MXWMOM(Values parameters, Moment moment) {
  using std::numbers::pi;
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(
      moment, {.mean = p.low + 2 * p.theta / sqrtPi,
               .deviation = p.theta * std::sqrt(1.5 - 4 / pi),
               .skewness = 2 * std::numbers::sqrt2 * (16 - 5 * pi) / std::pow(3 * pi - 8, 1.5),
               .kurtosis = ((15 * pi + 16) * pi - 192) / std::pow(3 * pi - 8, 2)});
}

Status MXWZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable() || !(at.x > p.low)) return Status::Failed;
  if (dxdz && slopeFromDensity(MXWDDI, at.parameters, at.z, at.x, *dxdz) != Status::Ok)
    return Status::Failed;
  if (positions.empty()) return Status::Ok;
  const double y = (at.x - p.low) / p.theta;
  if (at.sequence == sequence::thetaLow) return storeDerivatives({y, 1}, positions, dxdp);
  const double toMean = y * sqrtPi / 2;
  return storeDerivatives({toMean, 1 - toMean}, positions, dxdp);
}

}  // namespace korvelt

// A gamma variable with half the degrees of freedom as shape and a rate of 1/2.
#include "distributions/family_formulas.h"
#include "distributions/standard_variables.h"

namespace korvelt {

namespace {

std::array<double, 3> asGamma(Values parameters) { return {parameters[0] / 2, 0.5, parameters[1]}; }

}  // namespace

Status CHIPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[1];
  double degrees = input[0];
  if (sequence == sequence::meanLow)
    degrees -= low;
  else if (sequence != sequence::degreesLow)
    return Status::Failed;
  if (!isPositive(degrees)) return Status::Failed;
  parameters = {degrees, low};
  return Status::Ok;
}

ValuePlace CHIVTZ(Values parameters, double z, double& x) {
  return GAMVTZ(asGamma(parameters), z, x);
}

Status CHIZTV(Values parameters, double x, double& z) { return GAMZTV(asGamma(parameters), x, z); }

Status CHIDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  return GAMDDI(asGamma(parameters), mode, x, result);
}

std::optional<double> CHIMOM(Values parameters, Moment moment) {
  return GAMMOM(asGamma(parameters), moment);
}

Status CHIZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const double low = at.parameters[1], distance = at.x - low;
  if (!(distance > 0)) return Status::Failed;
  if (dxdz && slopeFromDensity(CHIDDI, at.parameters, at.z, at.x, *dxdz) != Status::Ok)
    return Status::Failed;
  if (positions.empty()) return Status::Ok;
  const double degrees = at.parameters[0], ratio = distance / degrees;
  const double toDegrees = ratio * (1 + gammaShapeSlope(0.5 * degrees, std::log(ratio)));
  // The mean is low + degrees.
  const double toLow = at.sequence == sequence::meanLow ? 1 - toDegrees : 1;
  return storeDerivatives({toDegrees, toLow}, positions, dxdp);
}

}  // namespace korvelt

// A gamma variable with half the degrees of freedom as shape and a rate of 1/2.
#include "distributions/family_formulas.h"
#include "distributions/standard_variables.h"

namespace korvelt {

namespace {

std::array<double, 3> asGamma(Values parameters) { return {parameters[0] / 2, 0.5, parameters[1]}; }

}  // namespace

int CHIPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[1];
  double degrees = input[0];
  if (sequence == sequence::meanLow)
    degrees -= low;
  else if (sequence != sequence::degreesLow)
    return 2;
  if (!isPositive(degrees)) return 1;
  parameters = {degrees, low};
  return 0;
}

int CHIVTZ(Values parameters, double z, double& x) { return GAMVTZ(asGamma(parameters), z, x); }

int CHIZTV(Values parameters, double x, double& z) { return GAMZTV(asGamma(parameters), x, z); }

int CHIDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  return GAMDDI(asGamma(parameters), mode, x, result);
}

int CHIMOM(Values parameters, Moment moment, double& value) {
  return GAMMOM(asGamma(parameters), moment, value);
}

int CHIZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
           std::span<double> dxdp) {
  const double low = at.parameters[1], distance = at.x - low;
  if (!(distance > 0)) return 1;
  if (dxdz && slopeFromDensity(CHIDDI, at.parameters, at.z, at.x, *dxdz) != 0) return 2;
  if (positions.empty()) return 0;
  const double degrees = at.parameters[0], ratio = distance / degrees;
  const double toDegrees = ratio * (1 + gammaShapeSlope(0.5 * degrees, std::log(ratio)));
  // The mean is low + degrees.
  const double toLow = at.sequence == sequence::meanLow ? 1 - toDegrees : 1;
  return storeDerivatives({toDegrees, toLow}, positions, dxdp);
}

}  // namespace korvelt

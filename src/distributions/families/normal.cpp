#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

// The computation parameters.
struct Parameters {
  double mean;
  double deviation;

  explicit Parameters(Values values) : mean(values[0]), deviation(values[1]) {}
  bool areUsable() const { return isPositive(deviation); }
};

}  // namespace

int NORPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::meanDeviation && sequence != sequence::meanCoV) return 2;
  const double deviation = deviationOf(sequence, input);
  if (!isPositive(deviation)) return 1;
  parameters = {input[0], deviation};
  return 0;
}

int NORVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  const double value = p.mean + p.deviation * z;
  if (!std::isfinite(value)) return 2;
  x = value;
  return 0;
}

int NORZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !std::isfinite(x)) return 1;
  z = (x - p.mean) / p.deviation;
  return 0;
}

int NORDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (!std::isfinite(x)) return densityOutside(mode, x, p.mean, result);
  const int status = DISNOR(mode, (x - p.mean) / p.deviation, result);
  if (mode == DensityMode::LogDensity)
    result.density -= std::log(p.deviation);
  else if (wantsDensity(mode))
    result.density /= p.deviation;
  return status;
}

int NORMOM(Values parameters, Moment moment, double& value) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  return storeMoment(
      moment,
      {.mean = p.mean, .deviation = p.deviation, .skewness = 0, .kurtosis = 3, .median = p.mean},
      value);
}

int NORZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
           std::span<double> dxdp) {
  if (dxdz) *dxdz = Parameters(at.parameters).deviation;
  double toMean = 1, toDeviation = at.z;
  deriveToCoV(at, toMean, toDeviation);
  return storeDerivatives({toMean, toDeviation}, positions, dxdp);
}

}  // namespace korvelt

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

Status NORPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::meanDeviation && sequence != sequence::meanCoV) return Status::Failed;
  const double deviation = deviationOf(sequence, input);
  if (!isPositive(deviation)) return Status::Failed;
  parameters = {input[0], deviation};
  return Status::Ok;
}

ValuePlace NORVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double value = p.mean + p.deviation * z;
  if (!std::isfinite(value)) return ValuePlace::None;
  x = value;
  return ValuePlace::Inside;
}

Status NORZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !std::isfinite(x)) return Status::Failed;
  z = (x - p.mean) / p.deviation;
  return Status::Ok;
}

Status NORDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!std::isfinite(x)) return densityOutside(mode, x, p.mean, result);
  const Status status = DISNOR(mode, (x - p.mean) / p.deviation, result);
  if (mode == DensityMode::LogDensity)
    result.density -= std::log(p.deviation);
  else if (wantsDensity(mode))
    result.density /= p.deviation;
  return status;
}

std::optional<double> NORMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(
      moment,
      {.mean = p.mean, .deviation = p.deviation, .skewness = 0, .kurtosis = 3, .median = p.mean});
}

Status NORZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  if (dxdz) *dxdz = Parameters(at.parameters).deviation;
  double toMean = 1, toDeviation = at.z;
  deriveToCoV(at, toMean, toDeviation);
  return storeDerivatives({toMean, toDeviation}, positions, dxdp);
}

}  // namespace korvelt

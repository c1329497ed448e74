#include <cmath>

#include "distributions/families.h"
#include "numerics/constants.h"

namespace korvelt {

namespace {

// The computation parameters.
struct Parameters {
  double mean;
  double deviation;

  explicit Parameters(Values values) : mean(values[0]), deviation(values[1]) {}
  bool areUsable() const { return deviation > 0; }
};

}  // namespace

int NORPAR(int sequence, Values input, ValueList& parameters) {
  double deviation = input[1];
  if (sequence == sequence::meanCoV) {
    deviation *= std::abs(input[0]);
  } else if (sequence != sequence::meanDeviation) {
    return 2;
  }
  if (!(deviation > 0)) return 1;
  parameters = {input[0], deviation};
  return 0;
}

int NORVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  x = p.mean + p.deviation * z;
  return 0;
}

int NORZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  z = (x - p.mean) / p.deviation;
  return 0;
}

int NORDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  const int status = DISNOR(mode, (x - p.mean) / p.deviation, result);
  if (mode == DensityMode::logDensity) {
    result.density -= std::log(p.deviation);
  } else if (mode != DensityMode::lower && mode != DensityMode::upper) {
    result.density /= p.deviation;
  }
  return status;
}

int NORMOM(Values parameters, Moment moment, double& value) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  switch (moment) {
    case Moment::mean:
    case Moment::median:
      value = p.mean;
      break;
    case Moment::deviation:
      value = p.deviation;
      break;
    case Moment::skewness:
      value = 0;
      break;
    case Moment::kurtosis:
      value = 3;
      break;
  }
  return 0;
}

int NORZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
           std::span<double> dxdp) {
  if (dxdz) *dxdz = Parameters(at.parameters).deviation;
  const double mean = at.input[0];
  for (std::size_t k = 0; k < positions.size(); ++k) {
    const bool toMean = positions[k] == 1;
    if (at.sequence == sequence::meanDeviation) {
      dxdp[k] = toMean ? 1 : at.z;
    } else {
      // x = mean + CoV |mean| z
      dxdp[k] = toMean ? 1 + std::copysign(at.input[1], mean) * at.z : std::abs(mean) * at.z;
    }
  }
  return 0;
}

}  // namespace korvelt

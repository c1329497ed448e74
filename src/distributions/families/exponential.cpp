// F(x) = 1 - exp(-rate (x - low))
#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double rate;
  double low;

  explicit Parameters(Values values) : rate(values[0]), low(values[1]) {}
  bool areUsable() const { return isPositive(rate); }
};

}  // namespace

Status EXPPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[1];
  double rate = input[0];
  if (sequence == sequence::meanLow)
    rate = 1 / (input[0] - low);
  else if (sequence != sequence::rateLow)
    return Status::Failed;
  if (!isPositive(rate)) return Status::Failed;
  parameters = {rate, low};
  return Status::Ok;
}

ValuePlace EXPVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  return valueAtDistance(p.low, -DISLNP(-z) / p.rate, x);
}

Status EXPZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  return fractileOfUpperTail(-p.rate * (x - p.low), "EXPZTV", "Exponential", x, z);
}

Status EXPDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double logUpper = -p.rate * (x - p.low);
  return densityInside(
      mode, result, [&] { return logUpper + std::log(p.rate); },
      [&] { return -std::expm1(logUpper); }, [&] { return std::exp(logUpper); });
}

std::optional<double> EXPMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(moment, {.mean = p.low + 1 / p.rate,
                             .deviation = 1 / p.rate,
                             .skewness = 2,
                             .kurtosis = 9,
                             .median = p.low + ln2 / p.rate});
}

Status EXPZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  if (dxdz) *dxdz = DISMRT(-at.z) / p.rate;
  if (positions.empty()) return Status::Ok;
  const double distance = -DISLNP(-at.z) / p.rate;
  if (at.sequence == sequence::rateLow)
    return storeDerivatives({-distance / p.rate, 1}, positions, dxdp);
  const double inMeans = distance * p.rate;
  return storeDerivatives({inMeans, 1 - inMeans}, positions, dxdp);
}

}  // namespace korvelt

// F(x) = exp(-exp(-alpha (x - b)))
#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double alpha;
  double b;

  explicit Parameters(Values values) : alpha(values[0]), b(values[1]) {}
  bool areUsable() const { return isPositive(alpha); }
};

}  // namespace

Status GUMPAR(int sequence, Values input, ValueList& parameters) {
  double alpha = input[0], b = input[1];
  if (sequence == sequence::meanDeviation || sequence == sequence::meanCoV) {
    alpha = gumbelDeviation / deviationOf(sequence, input);
    b = input[0] - std::numbers::egamma / alpha;
  } else if (sequence != sequence::alphaB) {
    return Status::Failed;
  }
  if (!isPositive(alpha)) return Status::Failed;
  parameters = {alpha, b};
  return Status::Ok;
}

ValuePlace GUMVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double value = p.b - DISLLP(z) / p.alpha;
  if (!std::isfinite(value)) return ValuePlace::None;
  x = value;
  return ValuePlace::Inside;
}

Status GUMZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !std::isfinite(x)) return Status::Failed;
  const double u = -p.alpha * (x - p.b);
  if (!hasExponential(u)) {
    reportNoFractile("GUMZTV", "Gumbel", x, "0.0 or 1.0");
    return Status::Failed;
  }
  z = DISLNI(-std::exp(u));
  return Status::Ok;
}

Status GUMDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!std::isfinite(x)) return densityOutside(mode, x, 0, result);
  const double u = -p.alpha * (x - p.b);
  const double minusLogLower = std::exp(u);
  return densityInside(
      mode, result, [&] { return std::log(p.alpha) + u - minusLogLower; },
      [&] { return std::exp(-minusLogLower); }, [&] { return -std::expm1(-minusLogLower); });
}

std::optional<double> GUMMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(moment, {.mean = p.b + std::numbers::egamma / p.alpha,
                             .deviation = gumbelDeviation / p.alpha,
                             .skewness = 1.1395470994046486575,  // 12 sqrt(6) zeta(3) / pi^3
                             .kurtosis = 5.4,
                             .median = p.b - logLn2 / p.alpha});
}

Status GUMZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  if (dxdz) *dxdz = slopeOfDISLLP(at.z) / p.alpha;
  if (positions.empty()) return Status::Ok;
  const double scaled = -DISLLP(at.z);  // alpha (x - b)
  if (at.sequence == sequence::alphaB)
    return storeDerivatives({-scaled / (p.alpha * p.alpha), 1}, positions, dxdp);
  double toMean = 1, toDeviation = (scaled - std::numbers::egamma) / gumbelDeviation;
  deriveToCoV(at, toMean, toDeviation);
  return storeDerivatives({toMean, toDeviation}, positions, dxdp);
}

}  // namespace korvelt

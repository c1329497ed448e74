// The probability that an inspection detects a crack: F(x) = y^beta / (1 + y^beta),
// y = (x - low) / (median - low).
#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double median;
  double beta;
  double low;

  explicit Parameters(Values values) : median(values[0]), beta(values[1]), low(values[2]) {}
  bool areUsable() const { return isPositive(scale()) && isPositive(beta); }
  double scale() const { return median - low; }
  // ln y
  double logRatio(double z) const { return (DISLNP(z) - DISLNP(-z)) / beta; }
};

}  // namespace

int PODPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::medianBetaLow) return 2;
  if (!Parameters(input).areUsable()) return 1;
  parameters = ValueList(input);
  return 0;
}

int PODVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  const double logRatio = p.logRatio(z);
  if (!hasExponential(logRatio)) return 2;
  return valueAtDistance(p.low, p.scale() * std::exp(logRatio), x);
}

int PODZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return 1;
  const double logOdds = p.beta * std::log((x - p.low) / p.scale());
  z = fractileOfTails({-logOnePlusExp(-logOdds), -logOnePlusExp(logOdds)});
  return 0;
}

int PODDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double logRatio = std::log((x - p.low) / p.scale());
  const double logOdds = p.beta * logRatio;
  return densityInside(
      mode, result,
      [&] {
        return std::log(p.beta) - std::log(p.scale()) - logRatio - logOnePlusExp(-logOdds) -
               logOnePlusExp(logOdds);
      },
      [&] { return 1 / (1 + std::exp(-logOdds)); }, [&] { return 1 / (1 + std::exp(logOdds)); });
}

int PODMOM(Values parameters, Moment moment, double& value) {
  const Parameters p(parameters);
  if (!p.areUsable()) return 1;
  if (moment == Moment::Median) {
    value = p.median;
    return 0;
  }
  const int order = highestPower(moment);
  if (!(p.beta > order)) return 2;
  std::array<double, 4> raw{};  // E[y^i]
  for (int i = 1; i <= order; ++i) {
    const double angle = std::numbers::pi * i / p.beta;
    raw[i - 1] = angle / std::sin(angle);
  }
  return momentOfRaw(moment, raw, p.low, p.scale(), value);
}

int PODZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
           std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return 1;
  const double logRatio = p.logRatio(at.z), ratio = std::exp(logRatio);
  const double distance = p.scale() * ratio;
  if (dxdz) *dxdz = distance / p.beta * (DISMRT(at.z) + DISMRT(-at.z));
  return storeDerivatives({ratio, -distance * logRatio / p.beta, 1 - ratio}, positions, dxdp);
}

}  // namespace korvelt

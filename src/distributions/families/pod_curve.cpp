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

Status PODPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::medianBetaLow) return Status::Failed;
  if (!Parameters(input).areUsable()) return Status::Failed;
  parameters = ValueList(input);
  return Status::Ok;
}

ValuePlace PODVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double logRatio = p.logRatio(z);
  if (!hasExponential(logRatio)) return ValuePlace::None;
  return valueAtDistance(p.low, p.scale() * std::exp(logRatio), x);
}

Status PODZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  const double logOdds = p.beta * std::log((x - p.low) / p.scale());
  z = fractileOfTails({-logOnePlusExp(-logOdds), -logOnePlusExp(logOdds)});
  return Status::Ok;
}

Status PODDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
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

std::optional<double> PODMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  if (moment == Moment::Median) {
    return p.median;
  }
  const int order = highestPower(moment);
  if (!(p.beta > order)) return notANumber;
  std::array<double, 4> raw{};  // E[y^i]
  for (int i = 1; i <= order; ++i) {
    const double angle = std::numbers::pi * i / p.beta;
    raw[i - 1] = angle / std::sin(angle);
  }
  return momentOfRaw(moment, raw, p.low, p.scale());
}

Status PODZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  const double logRatio = p.logRatio(at.z), ratio = std::exp(logRatio);
  const double distance = p.scale() * ratio;
  if (dxdz) *dxdz = distance / p.beta * (DISMRT(at.z) + DISMRT(-at.z));
  return storeDerivatives({ratio, -distance * logRatio / p.beta, 1 - ratio}, positions, dxdp);
}

}  // namespace korvelt

// F(x) = 1 - (1 + ksi (x - low) / sigma)^(-1 / ksi); with a negative ksi the support ends at
// low - sigma / ksi.
#include "distributions/family_formulas.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

struct Parameters {
  double sigma;
  double ksi;
  double low;

  explicit Parameters(Values values) : sigma(values[0]), ksi(values[1]), low(values[2]) {}
  bool areUsable() const { return isPositive(sigma) && std::isfinite(ksi) && ksi != 0; }
  double upper() const { return ksi < 0 ? low - sigma / ksi : infinity; }
  // ln(1 + ksi (x - low) / sigma), next to the upper bound from the distance to that.
  double logStretch(double x) const {
    const double stretch = (x - low) / sigma * ksi;
    return stretch < -0.5 ? std::log((upper() - x) / sigma * -ksi) : std::log1p(stretch);
  }
};

// The integral of s exp(t s) over s from 0 to 1: ((t - 1) exp(t) + 1) / t^2
double secondOrderExp(double t) {
  if (std::abs(t) > 1) return (std::exp(t) * (t - 1) + 1) / (t * t);
  double sum = 0, term = 1;
  for (int k = 0; k < 20; ++k) {
    sum += term / (k + 2);
    term *= t / (k + 1);
  }
  return sum;
}

}  // namespace

Status PARPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::sigmaKsiPLow) return Status::Failed;
  if (!Parameters(input).areUsable()) return Status::Failed;
  parameters = ValueList(input);
  return Status::Ok;
}

ValuePlace PARVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double minusLogUpper = -DISLNP(-z);
  const double logStretch = p.ksi * minusLogUpper;
  if (logStretch < -ln2)
    return valueAtDistance(p.upper(), p.sigma / p.ksi * std::exp(logStretch), x);
  return valueAtDistance(p.low, p.sigma * minusLogUpper * DEXPRL(logStretch), x);
}

Status PARZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < p.upper())) return Status::Failed;
  return fractileOfUpperTail(-p.logStretch(x) / p.ksi, "PARZTV", "Pareto", x, z);
}

Status PARDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x >= p.low && x < p.upper())) return densityOutside(mode, x, p.low, result);
  const double logStretch = p.logStretch(x), logUpper = -logStretch / p.ksi;
  return densityInside(
      mode, result, [&] { return logUpper - logStretch - std::log(p.sigma); },
      [&] { return -std::expm1(logUpper); }, [&] { return std::exp(logUpper); });
}

std::optional<double> PARMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  if (moment == Moment::Median) {
    return p.low + p.sigma * ln2 * DEXPRL(p.ksi * ln2);
  }
  if (p.ksi >= 1.0 / highestPower(moment)) return notANumber;
  const double k1 = 1 - p.ksi, k2 = 1 - 2 * p.ksi, k3 = 1 - 3 * p.ksi, k4 = 1 - 4 * p.ksi;
  return momentFrom(moment, {.mean = p.low + p.sigma / k1,
                             .deviation = p.sigma / (k1 * std::sqrt(k2)),
                             .skewness = 2 * (1 + p.ksi) * std::sqrt(k2) / k3,
                             .kurtosis = 3 * k2 * (2 * p.ksi * p.ksi + p.ksi + 3) / (k3 * k4)});
}

Status PARZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  const double minusLogUpper = -DISLNP(-at.z);
  const double logStretch = p.ksi * minusLogUpper;
  if (dxdz) *dxdz = p.sigma * std::exp(logStretch) * DISMRT(-at.z);
  if (positions.empty()) return Status::Ok;
  return storeDerivatives({minusLogUpper * DEXPRL(logStretch),
                           p.sigma * minusLogUpper * minusLogUpper * secondOrderExp(logStretch), 1},
                          positions, dxdp);
}

}  // namespace korvelt

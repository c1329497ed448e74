// F(x) = 1 - (1 + y^c)^(-k), y = (x - low) / (m - low)
#include "distributions/family_formulas.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

struct Parameters {
  double m;
  double c;
  double k;
  double low;

  explicit Parameters(Values values) : m(values[0]), c(values[1]), k(values[2]), low(values[3]) {}
  bool areUsable() const { return isPositive(scale()) && isPositive(c) && isPositive(k); }
  double scale() const { return m - low; }
  // ln(-ln(1 - F) / k)
  double logTail(double z) const { return DISLLP(-z) - std::log(k); }
  // ln y
  double logRatio(double z) const { return logExpMinusOne(logTail(z)) / c; }
};

}  // namespace

Status BURPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::mckLow) return Status::Failed;
  if (!Parameters(input).areUsable()) return Status::Failed;
  parameters = ValueList(input);
  return Status::Ok;
}

ValuePlace BURVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double logRatio = p.logRatio(z);
  if (!hasExponential(logRatio)) return ValuePlace::None;
  return valueAtDistance(p.low, p.scale() * std::exp(logRatio), x);
}

Status BURZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  const double logUpper = -p.k * logOnePlusExp(p.c * std::log((x - p.low) / p.scale()));
  if (!(logUpper < -guard::tiny)) return Status::Failed;
  z = -DISLNI(logUpper);
  return Status::Ok;
}

Status BURDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double logRatio = std::log((x - p.low) / p.scale());
  const double u = logOnePlusExp(p.c * logRatio);
  return densityInside(
      mode, result,
      [&] {
        return (p.c - 1) * logRatio + std::log(p.c) + std::log(p.k) - std::log(p.scale()) -
               (p.k + 1) * u;
      },
      [&] { return -std::expm1(-p.k * u); }, [&] { return std::exp(-p.k * u); });
}

std::optional<double> BURMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  if (moment == Moment::Median) {
    return p.low + p.scale() * std::exp(logExpMinusOne(std::log(ln2 / p.k)) / p.c);
  }
  const int order = highestPower(moment);
  if (!(p.c * p.k > order)) return notANumber;
  std::array<double, 4> raw{};  // E[y^i] = k B(1 + i / c, k - i / c)
  for (int i = 1; i <= order; ++i)
    raw[i - 1] = std::exp(std::log(p.k) + DLBETA(1 + i / p.c, p.k - i / p.c));
  return momentOfRaw(moment, raw, p.low, p.scale());
}

Status BURZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  // With v = -ln(1 - F) / k: y^c = exp(v) - 1, and d ln y / d ln v = v exp(v) / (exp(v) - 1) / c.
  const double logV = p.logTail(at.z), v = std::exp(logV);
  const double logRatio = p.logRatio(at.z);
  const double ratio = std::exp(logRatio);
  const double distance = p.scale() * ratio;
  const double toLogV = distance / p.c / (v > 0 ? -std::expm1(-v) / v : 1);
  if (dxdz) *dxdz = toLogV * slopeOfDISLLP(-at.z);
  return storeDerivatives({ratio, -distance * logRatio / p.c, -toLogV / p.k, 1 - ratio}, positions,
                          dxdp);
}

}  // namespace korvelt

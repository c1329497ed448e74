// The highest of n wave crests or stress cycles, whose heights are Rayleigh distributed:
//
//   F(x) = (exp(-a) - exp(-n)) / (1 - exp(-n)),   a = n exp(-(x / delta)^2)
//
// a falls from n at x = 0 to 0. Where it is close to n, the difference n - a has the digits.
#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double cycles;
  double delta;

  explicit Parameters(Values values) : cycles(values[0]), delta(values[1]) {}
  bool areUsable() const { return isPositive(cycles) && isPositive(delta); }

  double logCycles() const { return std::log(cycles); }
  // (x / delta)^2
  double square(double z) const {
    if (z <= 0) {
      const double logLower = DISLNP(z);
      const double difference = logOnePlusExp(logLower + logExpMinusOne(logCycles()));
      if (difference < 0.9 * cycles) return -std::log1p(-difference / cycles);
      const double a = -logLower - logOnePlusExp(DISLNP(-z) - cycles - logLower);
      return logCycles() - std::log(a);
    }
    // exp(-a) = 1 - t
    const double logT = DISLNP(-z) + logOneMinusExp(logCycles());
    return logCycles() - (logT < -40 ? logT : std::log(-std::log1p(-std::exp(logT))));
  }
};

struct Point {
  double square;  // (x / delta)^2
  double a;
  LogTails tails;

  Point(const Parameters& p, double x) {
    const double ratio = x / p.delta;
    square = ratio * ratio;
    a = p.cycles * std::exp(-square);
    const double logDifference =
        p.logCycles() + (square < 1e-16 ? 2 * std::log(ratio) : std::log(-std::expm1(-square)));
    const double logWhole = logOneMinusExp(p.logCycles());
    tails = {-a + logOneMinusExp(logDifference) - logWhole,
             logOneMinusExp(p.logCycles() - square) - logWhole};
  }
};

double logDensityAt(const Parameters& p, double x, const Point& at) {
  return ln2 + std::log(x / p.delta) - std::log(p.delta) + p.logCycles() - at.square - at.a -
         logOneMinusExp(p.logCycles());
}

}  // namespace

Status LHIPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::cyclesDelta) return Status::Failed;
  if (!Parameters(input).areUsable()) return Status::Failed;
  parameters = ValueList(input);
  return Status::Ok;
}

ValuePlace LHIVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  return valueAtDistance(0, p.delta * std::sqrt(p.square(z)), x);
}

Status LHIZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > 0 && x < infinity)) return Status::Failed;
  z = fractileOfTails(Point(p, x).tails);
  return Status::Ok;
}

Status LHIDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > 0 && x < infinity)) return densityOutside(mode, x, 0, result);
  const Point at(p, x);
  return densityInside(
      mode, result, [&] { return logDensityAt(p, x, at); },
      [&] { return std::exp(at.tails.lower); }, [&] { return std::exp(at.tails.upper); });
}

Status LHIZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable() || !(at.x > 0)) return Status::Failed;
  const Point point(p, at.x);
  if (dxdz) *dxdz = std::exp(logNormalDensity(at.z) - logDensityAt(p, at.x, point));
  if (positions.empty()) return Status::Ok;
  // From exp(-a) = F + (1 - F) exp(-n) at a fixed F.
  const double exponent = point.square + p.cycles * std::expm1(-point.square) + DISLNP(-at.z);
  const double ratio = at.x / p.delta;
  return storeDerivatives({-p.delta / (2 * ratio * p.cycles) * std::expm1(exponent), ratio},
                          positions, dxdp);
}

}  // namespace korvelt

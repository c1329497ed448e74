// ((x - low) / c)^b is a gamma variable with the shape alpha. For b < 0 it falls with x.
#include "distributions/family_formulas.h"
#include "distributions/standard_variables.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/point_masses.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

struct Parameters {
  double alpha;
  double b;
  double c;
  double low;

  explicit Parameters(Values values)
      : alpha(values[0]), b(values[1]), c(values[2]), low(values[3]) {}
  bool areUsable() const {
    return isPositive(alpha) && b != 0 && std::isfinite(b) && isPositive(c);
  }
};

// The gamma variable that belongs to a value, by its logarithm: it may be far below the smallest
// double where the value isn't.
struct GammaVariable {
  double shape;
  double logarithm;

  GammaVariable(const Parameters& p, double x)
      : shape(p.alpha), logarithm(p.b * (std::log(x - p.low) - std::log(p.c))) {}

  bool isTiny() const { return logarithm < guard::logTiny; }
  LogTails tails() const {
    return isTiny() ? smallGammaTails(shape, logarithm)
                    : logIncompleteGamma(shape, std::exp(logarithm));
  }
  // Of its logarithm.
  double logDensity() const {
    // Down there x^shape / Gamma(shape + 1) is both F and the mass.
    const double logMass = isTiny() ? smallGammaTails(shape, logarithm).lower
                                    : logPoissonMass(shape, std::exp(logarithm));
    return logMass + std::log(shape);
  }
};

// ln(Gamma(a + h) / Gamma(a)), with all digits also for large a
double logGammaRatio(double a, double h) {
  return h > 0 ? std::lgamma(h) - DLBETA(a, h) : DLBETA(a + h, -h) - std::lgamma(-h);
}

}  // namespace

Status GGAPAR(int sequence, Values input, ValueList& parameters) {
  if (sequence != sequence::alphaBCLow) return Status::Failed;
  if (!Parameters(input).areUsable()) return Status::Failed;
  parameters = ValueList(input);
  return Status::Ok;
}

ValuePlace GGAVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double logGamma = gammaFromFractile(p.alpha, p.b > 0 ? z : -z) + std::log(p.alpha);
  return valueAtDistance(p.low, p.c * std::exp(logGamma / p.b), x);
}

Status GGAZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  const Status status = fractileOfTails(GammaVariable(p, x).tails(), z);
  if (p.b < 0) z = -z;
  return status;
}

Status GGADDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const GammaVariable gamma(p, x);
  const auto tail = [&](bool lower) {
    const LogTails tails = gamma.tails();
    return std::exp(lower == (p.b > 0) ? tails.lower : tails.upper);
  };
  return densityInside(
      mode, result,
      [&] { return gamma.logDensity() + std::log(std::abs(p.b)) - std::log(x - p.low); },
      [&] { return tail(true); }, [&] { return tail(false); });
}

std::optional<double> GGAMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  if (moment == Moment::Median) return {};
  const int order = highestPower(moment);
  if (!(p.alpha + order / p.b > 0)) return notANumber;
  // E[y^r] = c^r Gamma(alpha + r / b) / Gamma(alpha), here for a mean of 1.
  const double logMean = logGammaRatio(p.alpha, 1 / p.b);
  std::array<double, 4> raw{1};
  for (int r = 2; r <= order; ++r)
    raw[r - 1] = std::exp(logGammaRatio(p.alpha, r / p.b) - r * logMean);
  return momentOfRaw(moment, raw, p.low, p.c * std::exp(logMean));
}

Status GGAZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable() || !(at.x > p.low)) return Status::Failed;
  if (dxdz && slopeFromDensity(GGADDI, at.parameters, at.z, at.x, *dxdz) != Status::Ok)
    return Status::Failed;
  if (positions.empty()) return Status::Ok;
  const double distance = at.x - p.low;
  const GammaVariable gamma(p, at.x);
  const double logRatio = gamma.logarithm - std::log(p.alpha);
  const double toAlpha = distance / p.b * (1 + gammaShapeSlope(p.alpha, logRatio)) / p.alpha;
  return storeDerivatives({toAlpha, -distance * gamma.logarithm / (p.b * p.b), distance / p.c, 1},
                          positions, dxdp);
}

}  // namespace korvelt

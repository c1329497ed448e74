// F(x) = 1 - exp(-delta (x - low)^beta) = 1 - exp(-((x - low) / alpha)^beta)
#include "distributions/family_formulas.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

// Delta leaves the range of a double for ordinary variables: with a mean of 3.5e8 and 3 % scatter
// it is 1e-356. So its logarithm is a fourth parameter, and all formulas use that; who has Delta
// itself may leave it out. The first parameter is then Delta as nearly as a double can show it.
struct Parameters {
  double logDelta;
  double beta;
  double low;

  explicit Parameters(Values values)
      : logDelta(values.size() > 3 ? values[3] : std::log(values[0])),
        beta(values[1]),
        low(values[2]) {}
  bool areUsable() const { return std::isfinite(logDelta) && isPositive(beta); }
  // ln(x - low)
  double logDistance(double z) const { return (DISLLP(-z) - logDelta) / beta; }
  double logAlpha() const { return -logDelta / beta; }
};

// ln(E[y^2] / E[y]^2) for the shape 1 / v: ln Gamma(1 + 2v) - 2 ln Gamma(1 + v)
double logMomentRatio(double v) { return 2 * v * (logGammaSlope(2 * v) - logGammaSlope(v)); }

// The shape beta that gives the coefficient of variation; 0 where there is none between 0.012 and
// 1e6. ln of the ratio above is nearly a straight line in ln v, so Newton's method settles at once.
double shapeFromCoV(double cov) {
  constexpr double leastV = 1e-6, mostV = guard::gammaTo / 2.01;
  const double wanted = std::log1p(cov * cov);
  if (!(wanted >= logMomentRatio(leastV) && wanted <= logMomentRatio(mostV))) return 0;
  double v = wanted < 1 ? std::sqrt(wanted) : wanted;
  for (int step = 0; step < 40; ++step) {
    const double ratio = logMomentRatio(v);
    const double slope = 2 * v * (DPSI(1 + 2 * v) - DPSI(1 + v)) / ratio;
    const double change = std::log(wanted / ratio) / slope;
    v *= std::exp(change);
    if (std::abs(change) < 1e-8) break;
  }
  return 1 / v;
}

}  // namespace

Status WBLPAR(int sequence, Values input, ValueList& parameters) {
  const double low = input[2];
  double beta = input[1];
  double logDelta = 0;
  switch (sequence) {
    case sequence::deltaBetaLow:
      logDelta = std::log(input[0]);
      break;
    case sequence::alphaBetaLow:
      logDelta = -beta * std::log(input[0]);
      break;
    case sequence::meanDeviationLow:
    case sequence::meanCoVLow: {
      const double mean = input[0] - low, deviation = deviationOf(sequence, input);
      if (!isPositive(mean) || !isPositive(deviation)) return Status::Failed;
      beta = shapeFromCoV(deviation / mean);
      if (beta == 0) return Status::Failed;
      logDelta = logGammaSlope(1 / beta) - beta * std::log(mean);
      break;
    }
    default:
      return Status::Failed;
  }
  if (!isPositive(beta) || !std::isfinite(logDelta)) return Status::Failed;
  const double delta = std::exp(std::clamp(logDelta, guard::logTiny, guard::logHuge));
  parameters = {sequence == sequence::deltaBetaLow ? input[0] : delta, beta, low, logDelta};
  return Status::Ok;
}

ValuePlace WBLVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  return valueAtDistance(p.low, std::exp(p.logDistance(z)), x);
}

Status WBLZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  const double logUpper = -std::exp(p.logDelta + p.beta * std::log(x - p.low));
  return fractileOfUpperTail(logUpper, "WBLZTV", "Weibull", x, z);
}

Status WBLDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x > p.low && x < infinity)) return densityOutside(mode, x, p.low, result);
  const double logDistance = std::log(x - p.low);
  const double logMinusLogUpper = p.logDelta + p.beta * logDistance;
  const double logUpper = -std::exp(logMinusLogUpper);
  return densityInside(
      mode, result, [&] { return logUpper + std::log(p.beta) + logMinusLogUpper - logDistance; },
      [&] { return -std::expm1(logUpper); }, [&] { return std::exp(logUpper); });
}

std::optional<double> WBLMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  const double v = 1 / p.beta;
  switch (moment) {
    case Moment::Mean:
    case Moment::Deviation: {
      const double mean = std::exp(p.logAlpha() + v * logGammaSlope(v));
      return moment == Moment::Mean ? p.low + mean
                                    : mean * std::sqrt(std::expm1(logMomentRatio(v)));
    }
    case Moment::Median:
      return {};
    default:
      if (1 + 4 * v > guard::gammaTo) return notANumber;
      return momentOfRaw(moment,
                         {DGAMMA(1 + v), DGAMMA(1 + 2 * v), DGAMMA(1 + 3 * v), DGAMMA(1 + 4 * v)},
                         p.low, std::exp(p.logAlpha()));
  }
}

Status WBLZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  const double logDistance = p.logDistance(at.z), distance = std::exp(logDistance);
  if (dxdz) *dxdz = distance / p.beta * slopeOfDISLLP(-at.z);
  if (positions.empty()) return Status::Ok;
  const double toLogBeta = -distance * (logDistance - p.logAlpha());  // at a fixed alpha
  if (at.sequence == sequence::deltaBetaLow) {
    return storeDerivatives({-distance / at.input[0] / p.beta, -distance * logDistance / p.beta, 1},
                            positions, dxdp);
  }
  if (at.sequence == sequence::alphaBetaLow)
    return storeDerivatives({distance / at.input[0], toLogBeta / p.beta, 1}, positions, dxdp);
  // x - low = mean g(beta), where mean counts from low, and beta follows from the coefficient of
  // variation.
  const double mean = at.input[0] - p.low;
  const double cov = deviationOf(at.sequence, at.input) / mean;
  const double psi1 = DPSI(1 + 1 / p.beta), psi2 = DPSI(1 + 2 / p.beta);
  const double betaToCov = p.beta * p.beta * cov / ((1 + cov * cov) * (psi1 - psi2));
  const double toCov = (toLogBeta + distance * psi1 / p.beta) / p.beta * betaToCov;
  double toMean = (distance - toCov * cov) / mean, toDeviation = toCov / mean;
  const double toLow = 1 - toMean;
  deriveToCoV(at, toMean, toDeviation);
  return storeDerivatives({toMean, toDeviation, toLow}, positions, dxdp);
}

}  // namespace korvelt

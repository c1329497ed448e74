// lambda (x - low) is a gamma variable with the shape k.
#include "distributions/family_formulas.h"
#include "distributions/standard_variables.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/point_masses.h"

namespace korvelt {

namespace {

struct Parameters {
  double k;
  double lambda;
  double low;

  explicit Parameters(Values values) : k(values[0]), lambda(values[1]), low(values[2]) {}
  bool areUsable() const { return isPositive(k) && isPositive(lambda); }
  LogTails tails(double x) const {
    const double y = lambda * (x - low);
    return y > guard::tiny ? logIncompleteGamma(k, y)
                           : smallGammaTails(k, std::log(lambda) + std::log(x - low));
  }
};

}  // namespace

Status GAMPAR(int sequence, Values input, ValueList& parameters) {
  double k = input[0], lambda = input[1];
  if (sequence == sequence::meanDeviationLow || sequence == sequence::meanCoVLow) {
    const double deviation = deviationOf(sequence, input);
    const double ratio = (input[0] - input[2]) / deviation;
    if (!isPositive(ratio)) return Status::Failed;
    k = ratio * ratio;
    lambda = ratio / deviation;
  } else if (sequence != sequence::kLambdaLow) {
    return Status::Failed;
  }
  if (!isPositive(k) || !isPositive(lambda)) return Status::Failed;
  parameters = {k, lambda, input[2]};
  return Status::Ok;
}

ValuePlace GAMVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  return valueAtDistance(p.low, p.k / p.lambda * std::exp(gammaFromFractile(p.k, z)), x);
}

Status GAMZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < infinity)) return Status::Failed;
  return fractileOfTails(p.tails(x), z);
}

Status GAMDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  const bool isInside = x > p.low && x < infinity;
  const double y = p.lambda * (x - p.low);
  if (mode == DensityMode::DensityAndLogLower || mode == DensityMode::DensityAndLogUpper) {
    const Status status = GAMDDI(parameters, DensityMode::Density, x, result);
    if (status != Status::Ok) return status;
    const LogTails tails = isInside    ? p.tails(x)
                           : x > p.low ? LogTails{0, -guard::huge}
                                       : LogTails{-guard::huge, 0};
    result.probability = mode == DensityMode::DensityAndLogLower ? tails.lower : tails.upper;
    return Status::Ok;
  }
  if (!isInside) return densityOutside(mode, x, p.low, result);
  return densityInside(
      mode, result, [&] { return logPoissonMass(p.k, y) + std::log(p.k) - std::log(x - p.low); },
      [&] { return std::exp(p.tails(x).lower); }, [&] { return std::exp(p.tails(x).upper); });
}

std::optional<double> GAMMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  return momentFrom(moment, {.mean = p.low + p.k / p.lambda,
                             .deviation = std::sqrt(p.k) / p.lambda,
                             .skewness = 2 / std::sqrt(p.k),
                             .kurtosis = 3 + 6 / p.k});
}

Status GAMZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable() || !(at.x > p.low)) return Status::Failed;
  if (dxdz && slopeFromDensity(GAMDDI, at.parameters, at.z, at.x, *dxdz) != Status::Ok)
    return Status::Failed;
  if (positions.empty()) return Status::Ok;
  // x - low = k / lambda exp(u(k, z)), and k / lambda is the mean.
  const double distance = at.x - p.low;
  const double toLogK =
      distance * gammaShapeSlope(p.k, std::log(p.lambda / p.k) + std::log(distance));
  if (at.sequence == sequence::kLambdaLow)
    return storeDerivatives({(distance + toLogK) / p.k, -distance / p.lambda, 1}, positions, dxdp);
  // k = (mean / deviation)^2, where the mean counts from low.
  const double mean = at.input[0] - p.low;
  double toMean = (distance + 2 * toLogK) / mean;
  double toDeviation = -2 * toLogK / deviationOf(at.sequence, at.input);
  const double toLow = 1 - toMean;
  deriveToCoV(at, toMean, toDeviation);
  return storeDerivatives({toMean, toDeviation, toLow}, positions, dxdp);
}

}  // namespace korvelt

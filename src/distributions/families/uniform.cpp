#include "distributions/family_formulas.h"

namespace korvelt {

namespace {

struct Parameters {
  double low;
  double up;

  explicit Parameters(Values values) : low(values[0]), up(values[1]) {}
  bool areUsable() const { return low < up && isPositive(range()); }
  double range() const { return up - low; }
};

}  // namespace

Status UNIPAR(int sequence, Values input, ValueList& parameters) {
  double low = input[0], up = input[1];
  if (sequence == sequence::meanLow) {
    low = input[1];
    up = 2 * input[0] - low;
  } else if (sequence == sequence::meanDeviation || sequence == sequence::meanCoV) {
    const double half = std::numbers::sqrt3 * deviationOf(sequence, input);
    low = input[0] - half;
    up = input[0] + half;
  } else if (sequence != sequence::limits) {
    return Status::Failed;
  }
  const std::array bounds{low, up};
  if (!Parameters(bounds).areUsable()) return Status::Failed;
  parameters = ValueList(bounds);
  return Status::Ok;
}

ValuePlace UNIVTZ(Values parameters, double z, double& x) {
  const Parameters p(parameters);
  if (!p.areUsable()) return ValuePlace::None;
  const double distance = p.range() * normalProbability(-std::abs(z));
  return z > 0 ? valueAtDistance(p.up, -distance, x) : valueAtDistance(p.low, distance, x);
}

Status UNIZTV(Values parameters, double x, double& z) {
  const Parameters p(parameters);
  if (!p.areUsable() || !(x > p.low && x < p.up)) return Status::Failed;
  const double below = x - p.low, above = p.up - x;
  const double tail = (below < above ? below : above) / p.range();
  if (!(tail > 0)) {
    reportNoFractile("UNIZTV", "Uniform", x, "0.0 or 1.0");
    return Status::Failed;
  }
  z = DISLNI(std::log(tail));
  if (above < below) z = -z;
  return Status::Ok;
}

Status UNIDDI(Values parameters, DensityMode mode, double x, DensityResult& result) {
  const Parameters p(parameters);
  if (!p.areUsable()) return Status::Failed;
  if (!(x >= p.low && x <= p.up)) return densityOutside(mode, x, p.low, result);
  return densityInside(
      mode, result, [&] { return -std::log(p.range()); }, [&] { return (x - p.low) / p.range(); },
      [&] { return (p.up - x) / p.range(); });
}

std::optional<double> UNIMOM(Values parameters, Moment moment) {
  const Parameters p(parameters);
  if (!p.areUsable()) return notANumber;
  const double middle = p.low + p.range() / 2;
  return momentFrom(moment, {.mean = middle,
                             .deviation = p.range() / (2 * std::numbers::sqrt3),
                             .skewness = 0,
                             .kurtosis = 1.8,
                             .median = middle});
}

Status UNIZVP(const DerivativePoint& at, double* dxdz, std::span<const int> positions,
              std::span<double> dxdp) {
  const Parameters p(at.parameters);
  if (!p.areUsable()) return Status::Failed;
  if (dxdz) *dxdz = p.range() * normalDensity(at.z);
  const double toLow = normalProbability(-at.z), toUp = normalProbability(at.z);
  if (at.sequence == sequence::limits) return storeDerivatives({toLow, toUp}, positions, dxdp);
  if (at.sequence == sequence::meanLow)
    return storeDerivatives({2 * toUp, toLow - toUp}, positions, dxdp);
  double toMean = 1, toDeviation = std::numbers::sqrt3 * (toUp - toLow);
  deriveToCoV(at, toMean, toDeviation);
  return storeDerivatives({toMean, toDeviation}, positions, dxdp);
}

}  // namespace korvelt

#include "physics/sn/sn_damage.h"

#include <cmath>

#include "base/messages.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/special_functions.h"

namespace korvelt {

namespace {

double constantRangeDamage(const SnCurve& curve, double range) {
  for (const SnLine& line : curve.lines()) {
    // With a single line its lowest range does no damage itself.
    if (curve.count == 1 ? range > line.from : range >= line.from)
      return std::exp(line.slope * std::log(range) - line.logC);
  }
  return 0;
}

// The probability between two points of a distribution, from the pair of tails that keeps digits.
double between(const LogTails& low, const LogTails& high) {
  return high.lower < -ln2 ? std::exp(high.lower) - std::exp(low.lower)
                           : std::exp(low.upper) - std::exp(high.upper);
}

int notPositive(double damage) {
  MSGPUT("Accumulated damage is not positive:");
  MSGDBL(1, damage, 6);
  return 1;
}

bool isPositive(double x) { return x > 0 && x < infinity; }

}  // namespace

WeibullDamage::WeibullDamage(const SnCurve& curve, double shape)
    : count_(curve.count), shape_(shape) {
  for (int i = 0; i < count_; ++i) {
    const SnLine& line = curve.line[i];
    const double exponent = 1 + line.slope / shape;
    lines_[i] = {line.slope, line.logC, std::log(line.from), exponent, DLNGAM(exponent)};
  }
}

// With x = (s / scale)^shape the ranges between two ends of a line do the damage
//   scale^m / C * (integral of x^(m / shape) exp(-x) between the ends).
double WeibullDamage::operator()(double scale) const {
  if (scale == 0) return 0;
  const double logScale = std::log(scale);
  double damage = 0;
  double upperEnd = infinity;
  for (int i = 0; i < count_; ++i) {
    const Line& line = lines_[i];
    const double lowerEnd = std::exp(shape_ * (line.logFrom - logScale));
    const double share = between(logIncompleteGamma(line.exponent, lowerEnd),
                                 logIncompleteGamma(line.exponent, upperEnd));
    damage += std::exp(line.slope * logScale - line.logC + line.logGamma) * share;
    upperEnd = lowerEnd;
  }
  return damage;
}

int LSVSND(const SnCurve& curve, const StressRanges& ranges, double& damage) {
  double made = notANumber;
  if (ranges.type == StressType::Constant) made = constantRangeDamage(curve, ranges.range);
  if (ranges.type == StressType::WeibullAB) made = WeibullDamage(curve, ranges.shape)(ranges.scale);
  if (!std::isfinite(made)) {
    MSGPUT("The damage of these stress ranges cannot be calculated");
    return 1;
  }
  damage = made;
  return 0;
}

int LSVSNF(double minerSum, double startTime, double finalTime, const FatigueDamage& damage,
           double& value) {
  const double accumulated = (finalTime - startTime) * damage.cyclesPerYear * damage.perCycle;
  if (!isPositive(accumulated)) return notPositive(accumulated);
  value = std::log(minerSum) - std::log(accumulated);
  return 0;
}

int LSVSNT(double minerSum, const FatigueDamage& damage, double& years) {
  const double time = minerSum / (damage.perCycle * damage.cyclesPerYear);
  if (!isPositive(time)) return notPositive(damage.perCycle);
  years = time;
  return 0;
}

}  // namespace korvelt

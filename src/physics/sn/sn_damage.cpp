#include "physics/sn/sn_damage.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/refusal.h"
#include "numerics/incomplete_gamma.h"
#include "numerics/special_functions.h"
#include "physics/unlimited_life.h"

namespace korvelt {

namespace {

// The damage that one line of a curve would do below and above a stress range.
struct DamageTails {
  double below, above;
};

Status notPositive(double damage) { return refuse("Accumulated damage is not positive:", damage); }

bool isPositive(double x) { return x > 0 && x < infinity; }

}  // namespace

// With x = (s / scale)^shape the ranges between two ends of a line do the damage
//
//   scale^m / C * (integral of x^(a-1) exp(-x) between the ends),  a = 1 + m / shape.
//
// At an end, scale^m / C * x^a exp(-x) is x exp(-x) times the damage of a cycle there, for both
// lines that meet in it.
WeibullDamage::WeibullDamage(const SnCurve& curve, double shape)
    : unit_(curve.unit), count_(curve.count), shape_(shape) {
  for (int i = 0; i < count_; ++i) {
    const auto& [slope, logC, from] = curve.line[i];
    const double a = 1 + slope / shape;
    const double logFrom = std::log(from);
    lines_[i] = {slope, a, DLNGAM(a) - logC, logFrom, std::exp(slope * logFrom - logC)};
  }
}

double WeibullDamage::operator()(double scale) const {
  if (scale == 0) return 0;
  const double logScale = std::log(scale / unit_);
  double damage = 0;
  double x = infinity;  // the upper end of the line
  double density = 0;
  for (int i = 0; i < count_; ++i) {
    const Line& line = lines_[i];
    const double whole = std::exp(line.slope * logScale + line.logFactor);
    const auto tails = [&]() -> DamageTails {
      if (density == 0) return x > 1 ? DamageTails{whole, 0} : DamageTails{0, whole};
      if (x < line.a + 3) {
        const double below = density * scaledLowerGamma(line.a, x);
        return {below, whole - below};
      }
      const double above = density * scaledUpperGamma(line.a, x);
      return {whole - above, above};
    };
    const DamageTails upper = tails();
    x = std::exp(shape_ * (line.logFrom - logScale));
    density = x > 700 ? 0 : x * std::exp(-x) * line.damageFrom;
    const DamageTails lower = tails();
    // The difference of the pair that is small.
    damage += upper.below < upper.above ? upper.below - lower.below : lower.above - upper.above;
  }
  return damage;
}

FatigueDamage constantDamage(const SnCurve& curve, double range) {
  range /= curve.unit;
  const auto lines = curve.lines();
  const auto within =
      std::ranges::find_if(lines, [&](const SnLine& each) { return range >= each.from; });
  const SnLine &last = lines.back(), &line = within == lines.end() ? last : *within;
  const double logRange = std::log(range);
  return {.perCycle = std::exp(line.slope * logRange - line.logC),
          .belowCutOff = last.slope * (std::log(last.from) - logRange)};
}

Status LSVSND(const SnCurve& curve, const StressRanges& ranges, double& damage) {
  double made = notANumber;
  if (ranges.type == StressType::Constant) {
    const FatigueDamage constant = constantDamage(curve, ranges.range);
    // With a single line its lowest range does no damage itself.
    const bool isBelow = curve.count == 1 ? constant.belowCutOff >= 0 : constant.belowCutOff > 0;
    made = isBelow ? 0 : constant.perCycle;
  }
  if (ranges.type == StressType::WeibullAB) made = WeibullDamage(curve, ranges.shape)(ranges.scale);
  if (!std::isfinite(made)) return refuse("The damage of these stress ranges cannot be calculated");
  damage = made;
  return Status::Ok;
}

Status LSVSNF(double minerSum, double startTime, double finalTime, const FatigueDamage& damage,
              double& value) {
  const double cycles = (finalTime - startTime) * damage.cyclesPerYear;
  if (!isPositive(cycles) || !(damage.perCycle >= 0 && damage.perCycle < infinity))
    return notPositive(cycles * damage.perCycle);
  constexpr double least = std::numeric_limits<double>::min();
  const double accumulated = std::max(cycles * damage.perCycle, least);
  value = std::max(std::log(std::max(minerSum, least)) - std::log(accumulated), damage.belowCutOff);
  return Status::Ok;
}

Status LSVSNT(double minerSum, const FatigueDamage& damage, double& years) {
  const double perYear = damage.perCycle * damage.cyclesPerYear;
  if (!isPositive(damage.cyclesPerYear) || !(perYear >= 0 && perYear < infinity))
    return notPositive(perYear);
  const bool isDamaged = perYear > 0 && damage.belowCutOff <= 0;
  years = isDamaged ? std::clamp(minerSum / perYear, 0.0, unlimitedLife) : unlimitedLife;
  return Status::Ok;
}

}  // namespace korvelt

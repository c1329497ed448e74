// Damage by Miner's rule: a cycle of range s uses up 1 / N(s) of the weld's life.
#pragma once

#include <array>

#include "base/status.h"
#include "numerics/constants.h"
#include "physics/sn/sn_curve.h"
#include "physics/sn/stress_ranges.h"

namespace korvelt {

// The mean damage of one cycle when the stress ranges are Weibull distributed, for one curve and
// shape and any number of scales: P(range > s) = exp(-(s / scale)^shape). A scale of 0 does none.
class WeibullDamage {
 public:
  WeibullDamage(const SnCurve& curve, double shape);
  double operator()(double scale) const;

 private:
  struct Line {
    double slope;
    double a;                    // 1 + slope / shape
    double logFactor;            // ln(Gamma(a) / C)
    double logFrom, damageFrom;  // the lowest range of the line, and the damage of such a cycle
  };
  double unit_;  // of the curve's stress ranges
  std::array<Line, 3> lines_{};
  int count_;
  double shape_;
};

// The mean damage of one cycle for constant and Weibull distributed stress ranges; those of the sea
// have LSVLTF. Fails, with a message line, when there is no such number.
Status LSVSND(const SnCurve& curve, const StressRanges& ranges, double& damage);

struct FatigueDamage {
  double perCycle = 0;
  double cyclesPerYear = 0;
  // Above 0 there is no damage at all: the range lies below the cut-off by this much, as a
  // logarithm of damage.
  double belowCutOff = -infinity;
};

// Of one cycle of a constant range. Below the cut-off it is what the last line would do.
FatigueDamage constantDamage(const SnCurve& curve, double range);

// The limit state of failure between two times in years: ln(Miner sum) - ln(damage), negative when
// the weld has failed. No damage is a large margin. A Miner sum that is not positive, as a normal
// distribution gives now and then, is reached at once. Where the damage jumps at the cut-off of a
// constant range, the limit state goes steadily through 0, so that a search finds the jump. Fails,
// with a message line, when the damage is no number.
Status LSVSNF(double minerSum, double startTime, double finalTime, const FatigueDamage& damage,
              double& value);

// The time in years at which the damage reaches the Miner sum; unlimitedLife where there is none.
// Fails, with a message line, when the damage is no number.
Status LSVSNT(double minerSum, const FatigueDamage& damage, double& years);

}  // namespace korvelt

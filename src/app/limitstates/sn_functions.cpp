// Failure by the damage that an SN curve gives, and the life until then.
#include "app/limitstates/common_input.h"
#include "app/limitstates/library.h"
#include "app/limitstates/limit_state.h"
#include "app/limitstates/sn_input.h"
#include "app/limitstates/stress_input.h"
#include "physics/kept.h"
#include "physics/sn/sn_damage.h"

namespace korvelt {
namespace {

class SnDamage {
 public:
  void declare(Inputs& in) {
    LSIFAP(in, PointGeometryInput::Thickness, point_);
    LSISNM(in, MinerSum::Given, sn_);
    LSISTR(in, stress_);
  }

  int find(CallReason reason, FatigueDamage& damage) {
    SnCurve curve;
    if (snCurve(sn_, point_.thickness, curve) != 0) return 1;
    if (stress_.type == StressType::SumRayleigh) {
      LongTermStress* sea = stress_.sea.stress(reason);
      return sea != nullptr && sea->LSVLTF(stress_.sea.factors(), curve, damage) == 0 ? 0 : 1;
    }
    StressRanges ranges = stress_.ranges();
    if (ranges.type == StressType::Constant) {
      damage = constantDamage(curve, ranges.range);
      damage.cyclesPerYear = ranges.cyclesPerYear;
      return 0;
    }
    damage.cyclesPerYear =
        std::exchange(ranges.cyclesPerYear, 0);  // one cycle doesn't depend on it
    const double* perCycle =
        perCycle_.of({curve, ranges}, [&](double& found) { return LSVSND(curve, ranges, found); });
    if (perCycle == nullptr) return 1;
    damage.perCycle = *perCycle;
    return 0;
  }

  double minerSum() const { return sn_.minerSum; }

 private:
  struct Key {
    SnCurve curve;
    StressRanges ranges;
    bool operator==(const Key&) const = default;
  };

  PointGeometry point_;
  SnInput sn_;
  StressInput stress_;
  Kept<Key, double> perCycle_;
};

struct SnFailure {
  void declare(Inputs& in) {
    LSICMN(in, TimeInterval::Given, common);
    damage.declare(in);
  }
  int value(CallReason reason, double& result) {
    FatigueDamage found;
    if (checkTimes(common) != 0 || damage.find(reason, found) != 0) return 1;
    return LSVSNF(damage.minerSum(), common.startTime, common.finalTime, found, result);
  }

  CommonInput common;
  SnDamage damage;
};

struct SnLife {
  void declare(Inputs& in) {
    LSICMN(in, TimeInterval::None, common);
    damage.declare(in);
  }
  int value(CallReason reason, double& result) {
    FatigueDamage found;
    return damage.find(reason, found) == 0 ? LSVSNT(damage.minerSum(), found, result) : 1;
  }

  CommonInput common;
  SnDamage damage;
};

// The long-term stress ranges in the sea, for the search of their fractiles: 0 where the stress
// range is the fractile, above it where it is smaller.
struct StressFit {
  void declare(Inputs& in) {
    in.group({"stress fit data", ""});
    in.argument(probability, {"Probability",
                              "Probability level for Weibull fit",
                              "",
                              {ArgumentCheck::Must::BeProbability,
                               "The probability:", "must be within the interval ]0,1["}});
    in.argument(fractile,
                {"Fractile",
                 "Stress fractile for Weibull fit",
                 "",
                 {ArgumentCheck::Must::BePositive, "The stress fractile:", "must be positive"}});
    sea.declare(in, SeaInput::Arguments::Given);
  }
  int value(CallReason reason, double& result) {
    LongTermStress* stress = sea.stress(reason);
    return stress == nullptr ? 1 : stress->LSVLTS(sea.factors(), probability, fractile, result);
  }

  double probability = 0, fractile = 0;
  SeaInput sea;
};

}  // namespace

LimitStateFunction snFailureFunction() {
  return limitStateFunction<SnFailure>(libraryName::snFailure,
                                       "SN analysis, Failure: log(Dam) - log(Miner)");
}

LimitStateFunction snLifeFunction() {
  return limitStateFunction<SnLife>(libraryName::snLife,
                                    "SN analysis, Time to reach critical damage");
}

LimitStateFunction stressFitFunction() {
  return limitStateFunction<StressFit>(libraryName::stressFit,
                                       "Stress fit: SumRayleighDistr - Probability");
}

}  // namespace korvelt

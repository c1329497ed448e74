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

  Status find(CallReason reason, FatigueDamage& damage) {
    SnCurve curve;
    if (snCurve(sn_, point_.thickness, curve) != Status::Ok) return Status::Failed;
    if (stress_.type == StressType::SumRayleigh) {
      LongTermStress* sea = stress_.sea.stress(reason);
      return sea != nullptr && sea->LSVLTF(stress_.sea.factors(), curve, damage) == Status::Ok
                 ? Status::Ok
                 : Status::Failed;
    }
    StressRanges ranges = stress_.ranges();
    if (ranges.type == StressType::Constant) {
      damage = constantDamage(curve, ranges.range);
      damage.cyclesPerYear = ranges.cyclesPerYear;
      return Status::Ok;
    }
    damage.cyclesPerYear =
        std::exchange(ranges.cyclesPerYear, 0);  // one cycle doesn't depend on it
    const double* perCycle =
        perCycle_.of({curve, ranges}, [&](double& found) { return LSVSND(curve, ranges, found); });
    if (perCycle == nullptr) return Status::Failed;
    damage.perCycle = *perCycle;
    return Status::Ok;
  }

  double minerSum() const { return sn_.minerSum; }
  // Constant ranges do damage from the lowest one of the last line on, unless that never ends.
  bool hasCutOff() const {
    return stress_.type == StressType::Constant && (sn_.count == 3 || sn_.count == 5);
  }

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
  Status value(CallReason reason, double& result) {
    FatigueDamage found;
    if (checkTimes(common) != Status::Ok || damage.find(reason, found) != Status::Ok)
      return Status::Failed;
    // The larger margin counts, or the one that is held.
    const double belowCutOff = std::exchange(found.belowCutOff, -infinity);
    const Status status =
        LSVSNF(damage.minerSum(), common.startTime, common.finalTime, found, result);
    sides.taken = result < belowCutOff ? 1 : 0;
    if ((sides.held < 0 ? sides.taken : sides.held) == 1) result = belowCutOff;
    return status;
  }
  FunctionSides* edge() { return damage.hasCutOff() ? &sides : nullptr; }

  CommonInput common;
  FunctionSides sides{.count = 2};  // the damage, and the range above its cut-off
  SnDamage damage;
};

struct SnLife {
  void declare(Inputs& in) {
    LSICMN(in, TimeInterval::None, common);
    damage.declare(in);
  }
  Status value(CallReason reason, double& result) {
    FatigueDamage found;
    return damage.find(reason, found) == Status::Ok ? LSVSNT(damage.minerSum(), found, result)
                                                    : Status::Failed;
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
  Status value(CallReason reason, double& result) {
    LongTermStress* stress = sea.stress(reason);
    return stress == nullptr ? Status::Failed
                             : stress->LSVLTS(sea.factors(), probability, fractile, result);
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

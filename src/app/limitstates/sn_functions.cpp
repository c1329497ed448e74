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

  int find(FatigueDamage& damage) {
    StressRanges ranges = stress_.ranges();
    damage.cyclesPerYear =
        std::exchange(ranges.cyclesPerYear, 0);  // one cycle doesn't depend on it
    SnCurve curve;
    if (snCurve(sn_, point_.thickness, curve) != 0) return 1;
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

  PointInput point_;
  SnInput sn_;
  StressInput stress_;
  Kept<Key, double> perCycle_;
};

struct SnFailure {
  void declare(Inputs& in) {
    LSICMN(in, TimeInterval::Given, common);
    damage.declare(in);
  }
  int value(CallReason, double& result) {
    FatigueDamage found;
    if (checkTimes(common) != 0 || damage.find(found) != 0) return 1;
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
  int value(CallReason, double& result) {
    FatigueDamage found;
    return damage.find(found) == 0 ? LSVSNT(damage.minerSum(), found, result) : 1;
  }

  CommonInput common;
  SnDamage damage;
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

}  // namespace korvelt

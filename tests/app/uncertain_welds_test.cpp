// Random welds without inspections, whose numbers are uncertain in every way that there is
// (uncertain_numbers.h). Their reliability indices against how likely it truly is that they fail,
// by the physics of the program alone.
#include "uncertain_numbers.h"

#include <algorithm>
#include <cstdlib>

#include "app/analyses/crack_analyses.h"
#include "app/analyses/sn_analyses.h"
#include "app/limitstates/stress_input.h"
#include "app/reports/crack_results.h"
#include "app/reports/sn_results.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "envfatigue/data/sn_curves.h"
#include "physics/crack/crack_growth.h"
#include "physics/sn/sn_damage.h"
#include "physics/unlimited_life.h"
#include "support/random_trials.h"
#include "support/rare_events.h"

namespace korvelt {
namespace {

constexpr double lifeStart = 2020, lifeEnds = 2050;

struct SnPhysics {
  PointGeometry point;
  StressInput stress;
  SnInput curve;

  double years() {
    SnCurve lines;
    FatigueDamage damage;
    const StressRanges ranges = stress.ranges();
    damage.cyclesPerYear = ranges.cyclesPerYear;
    double found = unlimitedLife;
    const bool isFound = snCurve(curve, point.thickness, lines) == Status::Ok &&
                         LSVSND(lines, ranges, damage.perCycle) == Status::Ok &&
                         LSVSNT(curve.minerSum, damage, found) == Status::Ok;
    MSGCLR();
    return isFound ? found : unlimitedLife;
  }
};

struct CrackPhysics {
  PointGeometry point;
  StressInput stress;
  CrackGrowthInput crack;
  CrackGrowthWork work;

  double years() {
    crack.geometry.thickness = point.thickness;
    crack.geometry.outerDiameter = point.outerDiameter;
    crack.geometry.width = point.crackWidth();
    crack.law.initiationTime = std::max(crack.law.initiationTime, 0.0);
    crack.stress = stress.ranges();
    double found = unlimitedLife;
    const bool isFound = LSVCGT(crack, work, found) == Status::Ok;
    MSGCLR();
    return isFound ? found : unlimitedLife;
  }
};

class UncertainWelds : public UncertainNumbers {
 protected:
  UncertainWelds() : UncertainNumbers({lifeStart, lifeEnds}) {
    korvelt::set(snSettings.steps, 5);
    korvelt::set(crackGrowthSettings.steps, 5);
  }

  // Usually for the first ones, and those that were once wrong.
  template <class Check>
  void forEachWeld(std::vector<int> some, const Check& check) {
    for (const int i : randomNumbers(std::move(some), 500)) {
      SCOPED_TRACE("weld " + std::to_string(i));
      random.seed(i);
      forgetWeld();
      check();
    }
  }

  void createPoint(PointGeometry& geometry, double unit = 1) {
    const bool isTube = chance(0.5);
    const double thickness = rounded(unit * between(8, 80)),
                 width = rounded(unit * between(600, 1500));
    ASSERT_EQ(FAPNEW({.name = "W1",
                      .type = isTube ? PointType::Tube : PointType::Plate,
                      .width = width,
                      .thickness = thickness},
                     point),
              Status::Ok)
        << shown.text();
    number<fatiguePoints>("Thick", geometry.thickness, thickness, 0.05 * thickness, 0.15);
    (isTube ? geometry.outerDiameter : geometry.width) = width;
  }

  void assignStress(StressInput& stress, double unit = 1) {
    const bool isConstant = chance(0.3);
    stress.type = isConstant ? StressType::Constant : StressType::WeibullAB;
    recordOf<stressRanges>(point).setType(isConstant ? StressRangeType::Constant
                                                     : StressRangeType::WeibullAB);
    number<stressRanges>("nu0", stress.cyclesPerSecond, between(0.1, 0.2), 0.02);
    if (isConstant) {
      const double range = between(15, 30) * unit;
      number<stressRanges>("SRange", stress.range, range, 0.12 * range, 0.6);
    } else {
      number<stressRanges>("lnA", stress.lnA, between(1.5, 2.4) + std::log(unit), 0.2, 0.6);
      number<stressRanges>("1dB", stress.inverseB, between(0.9, 1.3), 0.08);
    }
  }

  // The last source is the one that always makes a weld fail earlier, the more so the larger its
  // normal score times `worse`: all others are sampled.
  template <class Physics>
  RareEvents failures(const std::vector<double>& times, double worse, Physics& physics) const {
    const int last = static_cast<int>(sources.size()) - 1;
    const Matrix factor = factorOfCorrelations();
    return {last, static_cast<int>(times.size()), [&](auto u, auto logChances) {
              std::vector<double> scores(sources.size());
              for (int k = 0; k <= last; ++k)
                for (int i = 0; i <= std::min(k, last - 1); ++i) scores[k] += factor(i, k) * u[i];
              const double middle = worse * scores[last];
              constexpr double farthest = 15;
              double least = farthest;                          // with which it fails
              for (std::size_t t = 0; t < times.size(); ++t) {  // the later, the easier
                double safe = -farthest;
                for (int i = 0; i < 22; ++i) {
                  const double score = (safe + least) / 2;
                  scores[last] = worse * score;
                  setNumbers(scores);
                  (physics.years() <= times[t] ? least : safe) = score;
                }
                logChances[t] = DISLNP(-(least - middle) / factor(last, last));
              }
            }};
  }

  template <class Physics>
  void check(const std::vector<FailureStep>& steps, double worse, Physics& physics) {
    ASSERT_EQ(steps.size(), 5) << told << shown.text();
    std::vector<double> times;
    for (const FailureStep& step : steps) times.push_back(step.time - lifeStart);
    const RareEvents truth = failures(times, worse, physics);
    const bool isPrinted = std::getenv("KORVELT_PRINT") != nullptr;
    if (isPrinted) std::printf("%s\n", told.c_str());
    for (std::size_t i = 0; i < steps.size(); ++i) {
      const int event = static_cast<int>(i);
      static constexpr double surest = -1, rarest = 5;
      const auto within = [](double index) { return std::clamp(index, surest, rarest); };
      const double index = -DISLNI(truth.logProbability(event));
      const FailureOutcome outcome = steps[i].outcome;
      const double beta = steps[i].beta.value_or(outcome == FailureOutcome::Always ? -9 : 9);
      if (isPrinted) {
        std::printf("%6.1f beta %6.3f true %6.3f +-%.3f excess %6.3f\n", times[i], beta, index,
                    truth.relativeError(event), within(beta) - within(index));
        continue;
      }
      EXPECT_NE(outcome, FailureOutcome::None) << times[i] << told << shown.text();
      EXPECT_LT(within(beta), within(index) + 0.2) << times[i] << told;
      EXPECT_GT(within(beta), within(index) - 0.4) << times[i] << told;
    }
  }
};

// Standard curves, which are certain and in metres, and own ones of one to three lines.
TEST_F(UncertainWelds, HaveTheTrueIndexBySnCurves) {
  forEachWeld({1, 2, 3, 4, 5, 6, 7, 8, 246, 248, 462}, [&] {
    SnPhysics physics;
    auto& [geometry, stress, curve] = physics;
    const bool isStandard = chance(0.3);
    const std::string name = isStandard ? oneOf(snCurveNames(SnCurvesOf::Everybody)) : "OWN";
    if (!isStandard) {
      const int lines = oneOf(std::array{1, 2, 2, 3});
      const bool ends = lines == 3 || (lines == 2 && chance(0.4));
      const double m0 = rounded(between(3, 4));
      ASSERT_EQ(writeSnCurve(name, {.m0 = m0,
                                    .logN0 = lines == 1 ? 8.5 : oneOf(std::array{6.0, 7.0, 8.0}),
                                    .logA0 = rounded(between(11.6, 12.4) + 1.6 * (m0 - 3)),
                                    .m1 = lines > 1 ? 5.0 : 0,
                                    .logN1 = ends ? 9.0 : 0,
                                    .m2 = lines == 3 ? 7.0 : 0,
                                    .thickness = chance(0.5) ? ThicknessCorrection{25, 25, 0.25}
                                                             : ThicknessCorrection{},
                                    .deviation = rounded(between(0.15, 0.25))}),
                Status::Ok);
    }
    createPoint(geometry, isStandard ? 1e-3 : 1);
    assignStress(stress, isStandard ? 1e6 : 1);
    ASSERT_EQ(setSNMSNC(recordOf<snModels>(point), name, 1), Status::Ok) << shown.text();

    StochasticSnCurve data;
    ASSERT_EQ(EFGSNC(name, data), Status::Ok);
    ASSERT_EQ(EFTSNC(name, curve.thickness), Status::Ok);
    const bool isScattered = data.deviation > 0;
    curve.logK0 = data.logK0;
    curve.corrected = curve.thickness.reference > 0;
    curve.count = 3 + (data.m1 > 0) + (data.logN1 > 0) + (data.m2 > 0);
    told += " " + name + " lK0=" + std::to_string(data.logK0);
    number<snModels>("MinerSum", curve.minerSum, between(0.5, 1.2), 0.25, isScattered ? 0.5 : 0);
    number<snModels>("m0", curve.m0, data.m0, 0.05 * data.m0, 0.05);
    number<snModels>("lN0", curve.logN0, data.logN0, 0.3, 0.05);
    if (data.m1 > 0) number<snModels>("m1", curve.m1, data.m1, 0.1 * data.m1, 0.05);
    if (data.logN1 > 0) number<snModels>("lN1", curve.logN1, data.logN1, 0.3, 0.05);
    if (data.m2 > 0) number<snModels>("m2", curve.m2, data.m2, 0.1 * data.m2, 0.05);
    if (curve.corrected) number<snModels>("ThFac", curve.thicknessFactor, 1, 0.05, 0.1);
    if (isScattered) {
      isNormal(curve.logK0, interceptVariable(recordOf<snModels>(point)), data.logK0,
               data.deviation);
    } else {
      makeUncertain(recordOf<snModels>(point).value("MinerSum"), curve.minerSum, curve.minerSum,
                    0.25, Variables::TheProgramsOwn);
    }
    correlateSome();

    shown.clear();
    (void)SNMANF(RunMode::Probabilistic, weldAt(point));
    check(SNMREF(weldAt(point)), -1, physics);
  });
}

TEST_F(UncertainWelds, HaveTheTrueIndexByCrackGrowth) {
  forEachWeld({1, 2, 3, 4, 5, 6, 7, 8, 238, 312, 360}, [&] {
    CrackPhysics physics;
    auto& [geometry, stress, crack, work] = physics;
    createPoint(geometry);
    assignStress(stress);

    const bool isTube = geometry.outerDiameter > 0, growsBothWays = !isTube && chance(0.3);
    const auto law = recordOf<crackGrowthModels>(point);
    law.setType(growsBothWays ? CrackGrowthType::Paris2Dim : CrackGrowthType::Paris1Dim);
    crack.law.model = growsBothWays ? CrackModel::Paris2D : CrackModel::Paris1D;
    setThreshold(law, chance(0.3));

    using enum GeometryFunctionType;
    const auto shape = recordOf<geometryFunctions>(point);
    const GeometryFunctionType type =
        growsBothWays ? PlateSurface2D
        : isTube      ? TubeSurface
                      : oneOf(std::array{PlateSurface1D, PlateSurface1D, PlateEdge, PlateCenter});
    const bool isThrough = goesThroughPlate(type);
    shape.setType(type);
    setCriticalDirection(shape, CriticalDirection::Depth);
    crack.geometry.function = static_cast<GeometryFunction>(static_cast<int>(type) - 1);
    crack.geometry.direction = CrackDirection::Depth;
    told += " " + shape.typeName() + (hasThreshold(law) ? ", threshold" : "");

    const double width = geometry.crackWidth(), wall = isThrough ? 0.4 * width : geometry.thickness;
    number<geometryFunctions>("a0", crack.sizes.a0, between(0.1, 0.5) * (isThrough ? 10 : 1), 0.15,
                              0.6);
    number<geometryFunctions>("acrit", crack.sizes.endDepth, between(0.4, 0.95) * wall,
                              0.05 * wall);
    number<geometryFunctions>("GFactor", crack.geometry.factor, between(0.9, 1.1), 0.1);
    if (!isThrough) {
      number<geometryFunctions>("acRatio", crack.geometry.aspectRatio, between(0.2, 0.7), 0.05,
                                0.5);
    }
    number<geometryFunctions>("MSRatio", crack.geometry.membraneRatio, between(0.3, 0.9), 0.05);
    if (growsBothWays)
      number<geometryFunctions>("ccrit", crack.sizes.endHalfLength, 0.4 * width, 20);
    number<crackGrowthModels>("m", crack.law.m, oneOf(std::array{3.0, 3.0, 3.1}), 0.05, 0.1);
    const double initiation = oneOf(std::array{0, 1, 1}) * between(1, 12);
    number<crackGrowthModels>("ITime", crack.law.initiationTime, initiation,
                              initiation * between(0.05, 0.4), 0.5);
    if (growsBothWays)
      number<crackGrowthModels>("CaCc", crack.law.coefficientRatio, between(1, 1.2), 0.05);
    if (hasThreshold(law))
      number<crackGrowthModels>("DK0", crack.law.threshold, between(20, 80), 8);

    // So that some welds are nearly failed, and others very safe.
    crack.law.lnC = -29;
    const double growth = physics.years() - crack.law.initiationTime;
    const double lnC = growth > 0 && growth < 1e10
                           ? crack.law.lnC + std::log(growth / 20) - between(-0.5, 5)
                           : crack.law.lnC;
    const std::string_view rate = growsBothWays ? "lCa" : "lnC";
    number<crackGrowthModels>(rate, crack.law.lnC, lnC);
    makeUncertain(law.value(rate), crack.law.lnC, crack.law.lnC, between(0.3, 0.9),
                  Variables::TheProgramsOwn);
    correlateSome();

    shown.clear();
    (void)CGMANF(RunMode::Probabilistic, weldAt(point));
    check(CGMREF(weldAt(point)).steps, 1, physics);
  });
}

}  // namespace
}  // namespace korvelt

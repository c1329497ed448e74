// The reliability after inspections and repairs, against a plain simulation of the same crack. The
// geometry function is 1: from the depth a0 the crack reaches the depth a when
//
//   C * (equivalent stress range)^m * cycles = 2 (a0^-1/2 - a^-1/2) / pi^(3/2)      (m = 3)
//
// ln C, ln A of the stress ranges, the initial depth, each measured size and each detection are
// random. A repair begins a new crack with a ln C and an initial depth of its own; the stress
// ranges stay.
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <random>

#include "app/analyses/crack_analyses.h"
#include "app/reports/crack_results.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/inspections.h"
#include "app/tables/repairs.h"
#include "app/tables/weld_effects.h"
#include "base/messages.h"
#include "crack_model.h"
#include "distributions/standard_normal.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/objects/variables.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

constexpr double lifeEndsAt = 20, lnCMean = -29.6, lnCDeviation = 0.5, lnAMean = 2,
                 lnADeviation = 0.2, inverseB = 1.25, cyclesPerSecond = 0.16, startDepth = 0.3,
                 aspectRatio = 0.4, criticalDepth = 20, thickness = 25, podMedian = 2, podBeta = 3,
                 measuredCov = 0.1;

struct SeenSize {
  CrackSize size = CrackSize::Depth;
  Finding finding = Finding::NotObserved;
  double measured = 0;
};

struct InspectionCase {
  double time;
  std::vector<SeenSize> seen;
  Repair repair = {};
};

struct UpdatingCase {
  std::string name;
  std::vector<InspectionCase> inspections;
  double tolerance = 0.15;  // of the reliability index: FORM puts planes in the place of surfaces

  bool hasMeasurement() const {
    for (const InspectionCase& each : inspections) {
      for (const SeenSize& seen : each.seen)
        if (seen.finding == Finding::EqualTo) return true;
    }
    return false;
  }
};

std::ostream& operator<<(std::ostream& out, const UpdatingCase& each) { return out << each.name; }

// ---- The simulation

class Simulation {
 public:
  explicit Simulation(const UpdatingCase& given) : case_(given) {}

  double beta(int samples) {
    double all = 0, failed = 0;
    for (int i = 0; i < samples; ++i) {
      bool fails = false;
      const double weight = sample(fails);
      all += weight;
      if (fails) failed += weight;
    }
    return -DISLNI(std::log(failed / all));
  }

 private:
  double normal(double mean, double deviation) { return mean + deviation * normal_(random_); }

  struct Crack {
    double growth, start, begin;

    double depthAt(double time) const {
      const double root = 1 / std::sqrt(start) - (time - begin) * growth;
      return root > 0 ? 1 / (root * root) : INFINITY;
    }
  };
  Crack newCrack(double lnA, double begin) {
    constexpr double m = 3, year = 31536000;
    const double damage = std::exp(normal(lnCMean, lnCDeviation) + m * lnA) *
                          std::tgamma(1 + m * inverseB) * cyclesPerSecond * year;
    return {damage * std::pow(std::numbers::pi, 1.5) / 2, exponential_(random_) * startDepth,
            begin};
  }

  // How likely all is seen as it was.
  double sample(bool& fails) {
    const double lnA = normal(lnAMean, lnADeviation);
    Crack crack = newCrack(lnA, 0);
    double left = thickness, weight = 1;
    for (const InspectionCase& inspection : case_.inspections) {
      const double depth = crack.depthAt(inspection.time);
      for (const SeenSize& seen : inspection.seen) weight *= likelihood(seen, depth, left);
      if (inspection.repair.type == RepairType::None) continue;
      const double ground = inspection.repair.grindDepth;
      left -= normal(ground, measuredCov * ground);
      crack = newCrack(lnA, inspection.time);
    }
    fails = crack.depthAt(lifeEndsAt) >= std::min(criticalDepth, 0.99 * left);
    return weight;
  }

  double likelihood(const SeenSize& seen, double depth, double left) {
    const double toDepth = seen.size == CrackSize::Depth ? 1 : aspectRatio / 2;
    const double deviation = measuredCov * seen.measured;
    const auto reaches = [&](double size) {
      return depth >= std::min(size * toDepth, 0.99 * left);
    };
    switch (seen.finding) {
      case Finding::NoCrack:
      case Finding::Crack: {
        const double u = uniform_(random_);
        const double least = podMedian * std::pow(u / (1 - u), 1 / podBeta);
        return reaches(least) == (seen.finding == Finding::Crack) ? 1 : 0;
      }
      case Finding::GreaterThan:
        return reaches(normal(seen.measured, deviation)) ? 1 : 0;
      case Finding::LessThan:
        return reaches(normal(seen.measured, deviation)) ? 0 : 1;
      case Finding::EqualTo:
        return normalDensity((depth / toDepth - seen.measured) / deviation);
      default:
        return 1;
    }
  }

  const UpdatingCase& case_;
  std::mt19937_64 random_{20};
  std::normal_distribution<double> normal_;
  std::exponential_distribution<double> exponential_;
  std::uniform_real_distribution<double> uniform_;
};

// ---- The program

class Updating : public CrackModel, public testing::WithParamInterface<UpdatingCase> {
 protected:
  Updating() : CrackModel({0, lifeEndsAt}), point(createPoint("W1", thickness)) {
    recordOf<stressRanges>(point).setType(StressRangeType::WeibullAB);
    set(stressRanges, point, {{"lnA", lnAMean}, {"1dB", inverseB}, {"nu0", cyclesPerSecond}});
    set(crackGrowthModels, point, {{"lnC", lnCMean}});
    set(geometryFunctions, point,
        {{"a0", startDepth}, {"acrit", criticalDepth}, {"acRatio", aspectRatio}});
    const auto uncertain = [&](const AppTable& table, std::string_view parameter,
                               Uncertainty uncertainty, double number = 0) {
      EXPECT_EQ(setSDVVAL(table.value(table.of(point), parameter), uncertainty, number),
                Status::Ok);
    };
    uncertain(stressRanges, "lnA", Uncertainty::Deviation, lnADeviation);
    uncertain(crackGrowthModels, "lnC", Uncertainty::Deviation, lnCDeviation);
    uncertain(geometryFunctions, "a0", Uncertainty::Known);
    EXPECT_EQ(PICRDV("POD", "", "POD-Distrib", "Med-Beta-Low", {podMedian, podBeta, 0.0}),
              Status::Ok);
    korvelt::set(crackGrowthSettings.steps, 1);
  }

  Record<fatiguePoints> point;
};

TEST_P(Updating, AgreesWithASimulation) {
  Record<inspections> last;
  for (const auto& [time, seen, repair] : GetParam().inspections) {
    const std::string name = "I" + std::to_string(static_cast<int>(time));
    ASSERT_EQ(ISPNEW({name, "", point, time}, last), Status::Ok);
    for (const auto& [size, finding, measured] : seen)
      ASSERT_EQ(setISPOBS(last, size, {finding, "POD", measured}), Status::Ok);
    ASSERT_EQ(setISPREP(last, repair), Status::Ok);
  }
  ASSERT_EQ(CGMANF(RunMode::Probabilistic, weldAt(last)), Status::Ok) << shown.text();
  const double form = CGMREF(weldAt(last)).steps.at(0).beta.value_or(0);
  const bool isLong = std::getenv("KORVELT_LONG_TESTS") != nullptr;
  const double simulated = Simulation(GetParam()).beta(isLong ? 3'000'000 : 200'000);
  EXPECT_NEAR(form, simulated, GetParam().tolerance);
  if (!isLong || GetParam().hasMeasurement()) return;

  // The same events in the engine's own simulation, where nothing is a plane.
  korvelt::set(crackGrowthSettings.method, "Default");
  korvelt::set(analysisSettings.probability, AnalysisMethod::MonteCarlo);
  korvelt::set(optionSettings.monteCarlo.maxSamples, 300'000);
  korvelt::set(optionSettings.monteCarlo.maxSeconds, 1000);
  korvelt::set(optionSettings.monteCarlo.variation, 0);
  ASSERT_EQ(CGMANF(RunMode::Probabilistic, weldAt(last)), Status::Ok) << shown.text();
  EXPECT_NEAR(CGMREF(weldAt(last)).steps.at(0).beta.value_or(0), simulated, 0.1);
}

using enum Finding;
using enum CrackSize;
const Repair grind{RepairType::Grind, 4}, other{.type = RepairType::Other};

INSTANTIATE_TEST_SUITE_P(
    Observations, Updating,
    testing::Values(
        UpdatingCase{"NothingObserved", {{10, {}}}},
        UpdatingCase{"NoCrackByDepth", {{10, {{Depth, NoCrack}}}}},
        UpdatingCase{"NoCrackByLength", {{10, {{Length, NoCrack}}}}},
        UpdatingCase{"CrackByDepth", {{10, {{Depth, Crack}}}}, 0.3},
        UpdatingCase{"CrackByLength", {{10, {{Length, Crack}}}}},
        UpdatingCase{"DepthBelow", {{10, {{Depth, LessThan, 0.8}}}}},
        UpdatingCase{"DepthEqual", {{10, {{Depth, EqualTo, 0.8}}}}},
        UpdatingCase{"DepthAbove", {{10, {{Depth, GreaterThan, 0.6}}}}},
        UpdatingCase{"LengthBelow", {{10, {{Length, LessThan, 4}}}}},
        UpdatingCase{"LengthEqual", {{10, {{Length, EqualTo, 5}}}}},
        UpdatingCase{"LengthAbove", {{10, {{Length, GreaterThan, 4}}}}},
        UpdatingCase{"BothSizes", {{10, {{Depth, LessThan, 1}, {Length, GreaterThan, 3}}}}},
        UpdatingCase{"Ground", {{10, {{Depth, GreaterThan, 1}}, grind}}},
        UpdatingCase{"RepairedOtherwise", {{10, {}, other}}},
        UpdatingCase{"SeenAfterARepair",
                     {{5, {{Depth, GreaterThan, 0.5}}, grind}, {12, {{Depth, NoCrack}}}}},
        UpdatingCase{"TwoWithoutACrack", {{7, {{Depth, NoCrack}}}, {14, {{Depth, NoCrack}}}}},
        UpdatingCase{"FoundLater", {{7, {{Depth, NoCrack}}}, {14, {{Depth, EqualTo, 1.5}}}}},
        UpdatingCase{"ThreeWithoutACrack",
                     {{5, {{Depth, NoCrack}}}, {10, {{Depth, NoCrack}}}, {15, {{Depth, NoCrack}}}}},
        UpdatingCase{"ThreeMeasurements",
                     {{6, {{Depth, EqualTo, 0.8}}},
                      {10, {{Length, EqualTo, 5}}},
                      {14, {{Depth, EqualTo, 1.5}}}}}),
    [](const auto& test) { return test.param.name; });

// ---- Real welds, against an integration of the same physics over all that is random

struct UpdatedWeld {
  std::string name;
  double width, thickness, lnA, inverseB, cyclesPerSecond, lnC, a0, acrit, aspectRatio, membrane;
  double lnADeviation, lnCDeviation, factorCov;
  WeldEffectType effect;
  struct Seen {
    double time;
    Finding finding;
    double length = 0;
  };
  std::vector<Seen> seen;  // of the length; nothing is found by eddy current
  double lifeEnds, beta, tolerance, initiation = 0;
};

std::ostream& operator<<(std::ostream& out, const UpdatedWeld& each) { return out << each.name; }

class UpdatingRealWelds : public CrackModel, public testing::WithParamInterface<UpdatedWeld> {
 protected:
  UpdatingRealWelds() : CrackModel({0, GetParam().lifeEnds}) {}
};

TEST_P(UpdatingRealWelds, GivesTheTrueIndex) {
  const UpdatedWeld& weld = GetParam();
  Record<fatiguePoints> point;
  Record<inspections> last;
  ASSERT_EQ(FAPNEW({.name = "W1", .width = weld.width, .thickness = weld.thickness}, point),
            Status::Ok);
  recordOf<stressRanges>(point).setType(StressRangeType::WeibullAB);
  recordOf<crackGrowthModels>(point).setType(CrackGrowthType::Paris1Dim);
  recordOf<geometryFunctions>(point).setType(GeometryFunctionType::PlateSurface1D);
  setCriticalDirection(recordOf<geometryFunctions>(point), CriticalDirection::Depth);
  recordOf<weldEffects>(point).setType(weld.effect);
  if (weld.effect != WeldEffectType::None) set(weldEffects, point, {{"WFactor", 1}});
  set(stressRanges, point,
      {{"lnA", weld.lnA}, {"1dB", weld.inverseB}, {"nu0", weld.cyclesPerSecond}});
  set(crackGrowthModels, point, {{"ITime", weld.initiation}, {"m", 3}, {"lnC", weld.lnC}});
  set(geometryFunctions, point,
      {{"GFactor", 1},
       {"a0", weld.a0},
       {"acrit", weld.acrit},
       {"acRatio", weld.aspectRatio},
       {"MSRatio", weld.membrane}});
  const auto uncertain = [&](const AppTable& table, std::string_view parameter,
                             Uncertainty uncertainty, double number) {
    if (number == 0) return;
    EXPECT_EQ(setSDVVAL(table.value(table.of(point), parameter), uncertainty, number), Status::Ok);
  };
  uncertain(stressRanges, "lnA", Uncertainty::Deviation, weld.lnADeviation);
  uncertain(crackGrowthModels, "lnC", Uncertainty::Deviation, weld.lnCDeviation);
  uncertain(geometryFunctions, "GFactor", Uncertainty::Cov, weld.factorCov);
  for (const auto& [time, finding, length] : weld.seen) {
    ASSERT_EQ(ISPNEW({"I" + std::to_string(static_cast<int>(time)), "", point, time}, last),
              Status::Ok);
    ASSERT_EQ(setISPOBS(last, Length, {finding, "PODL-Eddy-Cu", length}), Status::Ok);
  }
  korvelt::set(crackGrowthSettings.steps, 1);
  ASSERT_EQ(CGMANF(RunMode::Probabilistic, weldAt(last)), Status::Ok) << shown.text();
  EXPECT_NEAR(CGMREF(weldAt(last)).steps.at(0).beta.value_or(0), weld.beta, weld.tolerance);
}

const std::vector<UpdatedWeld::Seen> eightClean{{4, NoCrack},  {6, NoCrack},  {8, NoCrack},
                                                {10, NoCrack}, {12, NoCrack}, {14, NoCrack},
                                                {16, NoCrack}, {18, NoCrack}};
const UpdatedWeld toe{"Toe",      1911,   49,   2.24, 1.11,
                      0.13,       -29.78, 0.15, 49,   0.2,
                      0.8,        0.3,    0.5,  0,    WeldEffectType::KJointFit,
                      eightClean, 23.5,   4.41, 0.15};
UpdatedWeld with(UpdatedWeld weld, const std::string& name, double lifeEnds, double beta,
                 double tolerance) {
  weld.name = name;
  weld.lifeEnds = lifeEnds;
  weld.beta = beta;
  weld.tolerance = tolerance;
  return weld;
}
const UpdatedWeld thick{"Thick",
                        1044,
                        57,
                        2.47,
                        1.24,
                        0.16,
                        -28.82,
                        0.1,
                        45.6,
                        0.5,
                        0.3,
                        0.3,
                        0.5,
                        0.1,
                        WeldEffectType::None,
                        {{6, LessThan, 20}, {8, NoCrack}},
                        14.19,
                        1.75,
                        0.12};
// At the first inspection its crack has not begun to grow, so all that counts is how it began.
const UpdatedWeld late{"BeginsLate",
                       1500,
                       60,
                       2.08,
                       1.2,
                       0.16,
                       -29,
                       0.2,
                       48,
                       0.2,
                       0.6,
                       0.2,
                       0.3,
                       0,
                       WeldEffectType::None,
                       {{2, NoCrack}, {5, NoCrack}, {12, EqualTo, 5}},
                       21,
                       2.54,
                       0.1,
                       3};

INSTANTIATE_TEST_SUITE_P(Welds, UpdatingRealWelds,
                         testing::Values(late, thick, with(thick, "ThickLater", 19, 1.288, 0.12),
                                         toe, with(toe, "ToeLater", 30.38, 3.51, 0.2),
                                         with(toe, "ToeLast", 40, 2.735, 0.25)),
                         [](const auto& test) { return test.param.name; });

}  // namespace
}  // namespace korvelt

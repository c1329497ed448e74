// Reliabilities of random welds with several inspections and repairs, against what truly becomes of
// them (crack_population.h).
#include <array>
#include <random>

#include "app/analyses/crack_analyses.h"
#include "app/reports/crack_results.h"
#include "app/tables/inspections.h"
#include "app/tables/repairs.h"
#include "database/settings.h"
#include "plate_weld.h"
#include "support/random_trials.h"

namespace korvelt {
namespace {

struct InspectedWeld {
  GrowingWeld weld = {};
  double lnA = 0, lnADeviation = 0, lnC = 0;
  struct Inspection {
    double time = 0;
    Finding finding = Finding::NotObserved;
    double size = 0;  // that was measured
    Repair repair = {};
  };
  std::vector<Inspection> inspections;
};

class RepairedWelds : public PlateWelds {
 protected:
  RepairedWelds() { DACHIC("CGM NUM STEP", 3); }

  InspectedWeld next() {
    const auto between = [&](double low, double high) {
      return std::uniform_real_distribution<double>(low, high)(random_);
    };
    const auto oneOf = [&](const auto& all) {
      return all[std::uniform_int_distribution<std::size_t>(0, std::size(all) - 1)(random_)];
    };
    InspectedWeld made{.lnA = between(1.8, 2.3),
                       .lnADeviation = between(0.1, 0.3),
                       .lnC = between(-30, -29),
                       .inspections = {}};
    GrowingWeld& weld = made.weld;
    weld.geometry.thickness = between(20, 50);
    weld.geometry.width = 1000;
    weld.geometry.aspectRatio = aspectRatio;
    weld.geometry.membraneRatio = between(0.4, 1);
    weld.initialDepth = between(0.1, 0.3);
    weld.criticalDepth = 0.6 * weld.geometry.thickness;
    weld.lnRateDeviation = oneOf(std::array{0.3, 0.5, 0.77});
    do inspect(made);
    while (std::ranges::none_of(made.inspections, isRepaired));
    return made;
  }

  static bool isRepaired(const InspectedWeld::Inspection& each) {
    return each.repair.type != RepairType::None;
  }

  // What divers see of one of these welds.
  void inspect(InspectedWeld& made) {
    const auto normal = [&] { return std::normal_distribution<double>()(random_); };
    const auto chance = [&] { return std::uniform_real_distribution<double>()(random_); };
    const double load = normal();
    double begin = lifeStart, time = lifeStart, root = 0, growth = 0;
    const auto beginCrack = [&] {
      begin = time;
      const double depth =
          std::exponential_distribution<double>()(random_) * made.weld.initialDepth;
      root = 1 / std::sqrt(depth);
      const double lnRate = lnRateUnder(made, load) + normal() * made.weld.lnRateDeviation;
      growth = std::pow(std::numbers::pi, 1.5) / 2 * 0.7 * std::exp(lnRate);
    };
    beginCrack();
    made.inspections.clear();
    const int count = std::array{1, 2, 2, 3, 4}[static_cast<std::size_t>(5 * chance())];
    for (int i = 0; i < count; ++i) {
      time += std::round(3 + chance() * (20.0 / count - 3));
      const double left = std::max(root - growth * (time - begin), 0.3);
      const double depth = 1 / (left * left);
      InspectedWeld::Inspection& inspection = made.inspections.emplace_back(time);
      constexpr double smallest = 0.3;  // that can be measured
      if (depth < smallest || chance() < 1 / (1 + std::pow(depth / podMedian, podBeta))) {
        inspection.finding = chance() < 0.2 ? Finding::NotObserved : Finding::NoCrack;
        continue;
      }
      inspection.size = depth * (1 + measuredCov * normal());
      inspection.finding = std::array{Finding::EqualTo, Finding::EqualTo, Finding::GreaterThan,
                                      Finding::Crack}[static_cast<std::size_t>(4 * chance())];
      if (inspection.finding == Finding::GreaterThan) inspection.size *= 0.7;
      if (chance() < 0.3) continue;
      inspection.repair = chance() < 0.5 ? Repair{RepairType::Grind, inspection.size + 1}
                                         : Repair{.type = RepairType::Other};
      beginCrack();
    }
  }

  static double lnRateUnder(const InspectedWeld& made, double load) {
    constexpr double year = 31536000;
    return made.lnC + made.weld.m * (made.lnA + load * made.lnADeviation) +
           std::lgamma(1 + made.weld.m * inverseB) + std::log(cyclesPerSecond * year);
  }

  static RepairedWeld truthOf(const InspectedWeld& made) {
    return RepairedWeld([&](double load) {
      GrowingWeld weld = made.weld;
      weld.lnRate = lnRateUnder(made, load);
      weld.start = lifeStart;
      RepairedWeld::Populations all;
      bool isNew = true;
      for (const auto& [time, finding, size, repair] : made.inspections) {
        if (isNew && finding == Finding::EqualTo)
          all.push_back(CrackPopulation(weld, {.time = time, .size = size}));
        else if (isNew)
          all.emplace_back(weld);
        if (!isNew || finding != Finding::EqualTo) {
          all.back().see(
              time, [&](double depth, double) { return likelihood(weld, finding, size, depth); });
        }
        isNew = repair.type != RepairType::None;
        if (!isNew) continue;
        weld.start = time;
        weld.geometry.thickness -= repair.grindDepth;
      }
      if (isNew) all.emplace_back(weld);
      return all;
    });
  }
  static double likelihood(const GrowingWeld& weld, Finding finding, double size, double depth) {
    // Everybody finds a crack through the wall, which ends at 99 per cent of it.
    const bool isThrough = depth > 0.989 * weld.geometry.thickness;
    const double missed = isThrough ? 0 : 1 / (1 + std::pow(depth / podMedian, podBeta)),
                 above = (depth - size) / (measuredCov * size);
    return finding == Finding::NoCrack       ? missed
           : finding == Finding::Crack       ? 1 - missed
           : finding == Finding::GreaterThan ? normalProbability(above)
           : finding == Finding::LessThan    ? normalProbability(-above)
           : finding == Finding::EqualTo     ? normalDensity(above)
                                             : 1;
  }

  std::mt19937 random_{12};
};

TEST_F(RepairedWelds, HaveTheTrueIndex) {
  const std::vector<int> tried = randomNumbers({1, 2, 3}, 300);
  for (int i = 1; i <= tried.back(); ++i) {
    const InspectedWeld made = next();
    if (std::ranges::count(tried, i) == 0) continue;
    SCOPED_TRACE("weld " + std::to_string(i));
    Record<fatiguePoints> point =
        create("W1", made.weld, {made.lnA, made.lnADeviation, made.lnC, made.weld.lnRateDeviation});
    std::vector<Record<inspections>> all;
    for (const auto& [time, finding, size, repair] : made.inspections) {
      Record<inspections>& inspection = all.emplace_back();
      const std::string name = "I" + std::to_string(static_cast<int>(time));
      ASSERT_EQ(ISPNEW({name, "", point, time}, inspection), Status::Ok);
      ASSERT_EQ(setISPOBS(inspection, CrackSize::Depth, {finding, "POD", size}), Status::Ok);
      ASSERT_EQ(setISPREP(inspection, repair), Status::Ok);
    }
    ASSERT_EQ(CGMANF(RunMode::Probabilistic, weldAt(all.back())), Status::Ok) << shown.text();
    const RepairedWeld truth = truthOf(made);
    constexpr double rarest = 6;  // beyond this nobody cares how far
    for (const FailureStep& step : CGMREF(weldAt(all.back())).steps) {
      const double beta = step.beta.value_or(infinity);
      EXPECT_NEAR(std::min(beta, rarest), std::min(truth.index(step.time), rarest), 0.05)
          << step.time;
    }
    for (Record<inspections>& each : all) ASSERT_EQ(ISPDEL(each), Status::Ok);
    ASSERT_EQ(FAPDEL(point), Status::Ok);
    shown.clear();
  }
}

}  // namespace
}  // namespace korvelt

// Analyses of processes in time against closed forms: the formula of Rice for the crossings of a
// level, and random walks.
#include <cmath>
#include <numbers>

#include "base/hooks.h"
#include "base/interrupt.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/driver/run.h"
#include "engine/objects/objects_fixture.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

constexpr double perCycle = 1 / (2 * std::numbers::pi);

class Processes : public ObjectTest {
 protected:
  static Status run(RunType type, std::string_view object, std::string_view relation = "<",
                    std::string_view limit = "0") {
    return PIRUN({.options = DROPTS(type),
                  .object = {ModelObject::Variable, std::string(object), std::string(relation),
                             std::string(limit)}});
  }
  static StoredPart result() {
    return hasGlobalEvent(currentResult()) ? currentResult().part({PartType::GlobalEvent})
                                           : currentResult().ofMethod();
  }
  static double rate() { return result().value(item::crossingRateForm).value_or(NAN); }
  static double probability() { return result().value(item::probabilityForm).value_or(NAN); }

  // The derivative by a parameter, "Load Mean".
  static double by(const ResultItem<double>& item, std::string_view parameter) {
    const StoredPart common = currentResult().common();
    const std::vector<double> slopes = result().values(item);
    for (int i = 1; i <= static_cast<int>(slopes.size()); ++i) {
      const std::string name = common.value(item::sensitivityVariable, i).value_or("") + " " +
                               common.value(item::sensitivityParameter, i).value_or("");
      if (name.starts_with(parameter)) return slopes[static_cast<std::size_t>(i - 1)];
    }
    ADD_FAILURE() << "There is no derivative by " << parameter;
    return NAN;
  }
};

class ContinuousRuns : public Processes {
 protected:
  void SetUp() override {
    ObjectTest::SetUp();
    set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::All);  // by all parameters
    ASSERT_EQ(normal("Load", 0, 1), Status::Ok);
    ASSERT_EQ(normal("Speed", 0, 1), Status::Ok);
    ASSERT_EQ(PIASTD("Load", "Speed"), Status::Ok);
    ASSERT_EQ(PIASTV("", ProcessTime::ContinuousStart, 0), Status::Ok);
    ASSERT_EQ(PIASTV("", ProcessTime::ContinuousDuration, 20), Status::Ok);
  }
};

TEST_F(ContinuousRuns, CrossALevelAsOftenAsRiceSays) {
  const double rice = perCycle * std::exp(-4.5);
  ASSERT_EQ(run(RunType::CrossingRate, "Load", ">", "3"), Status::Ok) << shown.text();
  EXPECT_NEAR(rate(), rice, 1e-6 * rice);
  EXPECT_NEAR(by(item::sensitivityRate, "Load Mean"), 3 * rice, 1e-4 * rice);
  EXPECT_NEAR(by(item::sensitivityRate, "Load Stand"), 8 * rice, 1e-4 * rice);
  EXPECT_NEAR(by(item::sensitivityRate, "Speed Stand"), rice, 1e-4 * rice);
  EXPECT_NEAR(by(item::sensitivityRate, "Speed Mean"), std::sqrt(std::numbers::pi / 2) * rice,
              1e-4 * rice);
  ASSERT_EQ(run(RunType::ProcessProbability, "Load", ">", "3"), Status::Ok) << shown.text();
  EXPECT_NEAR(probability(), 0.0360922100, 1e-7);

  // Down through -3 and up through 3.
  ASSERT_EQ(PICRSE("High", "", "Load", ">", 3), Status::Ok);
  ASSERT_EQ(PICRSE("Low", "", "Load", "<", -3), Status::Ok);
  ASSERT_EQ(PICRCE(EventType::Union, "Any", "", {"High", "Low"}), Status::Ok);
  ASSERT_EQ(
      PIRUN({.options = DROPTS(RunType::CrossingRate), .object = {ModelObject::Event, "Any"}}),
      Status::Ok)
      << shown.text();
  EXPECT_NEAR(rate(), 2 * rice, 1e-6 * rice);
}

// The level falls from 4 to 3 in the time, which a constant gives.
TEST_F(ContinuousRuns, FollowTheTime) {
  ASSERT_EQ(PICRTV("Time", ""), Status::Ok);
  ASSERT_EQ(PICRCV("Length", "", 20), Status::Ok);
  ASSERT_EQ(PICRCV("Slope", "", 0.05), Status::Ok);
  ASSERT_EQ(PIASTV("Time", ProcessTime::ContinuousDuration, "Length"), Status::Ok);
  ASSERT_EQ(PICRFV("Drop", "", "Product", 1, {"Slope", "Time"}), Status::Ok);
  ASSERT_EQ(PICRFV("Total", "", "Sum", 1, {"Load", "Drop"}), Status::Ok);
  ASSERT_EQ(run(RunType::CrossingRate, "Total", ">", "4"), Status::Ok) << shown.text();
  EXPECT_NEAR(rate(), 5.774938e-4, 1e-9);
  const double byLength = by(item::sensitivityRate, "Length"),
               bySlope = by(item::sensitivityRate, "Slope");
  const auto difference = [&](std::string_view constant, double value, double step) {
    double rates[2];
    for (const int side : {0, 1}) {
      EXPECT_EQ(PICHCV(constant, "", value + (side == 0 ? -step : step)), Status::Ok);
      EXPECT_EQ(run(RunType::CrossingRate, "Total", ">", "4"), Status::Ok);
      rates[side] = rate();
    }
    EXPECT_EQ(PICHCV(constant, "", value), Status::Ok);
    return (rates[1] - rates[0]) / (2 * step);
  };
  EXPECT_NEAR(byLength, difference("Length", 20, 0.01), 1e-4 * std::abs(byLength));
  EXPECT_NEAR(bySlope, difference("Slope", 0.05, 1e-4), 1e-4 * std::abs(bySlope));
}

// A variable that acts on nothing but the speed changes as it does.
TEST_F(ContinuousRuns, AreAsFastAsAFunctionSays) {
  ASSERT_EQ(create("TWICE", {{"S", ""}}, "2*S"), Status::Ok) << shown.text();
  ASSERT_EQ(PICRFV("Fast", "", "TWICE", 1, {"Speed"}), Status::Ok);
  ASSERT_EQ(PIASTD("Load", "Fast"), Status::Ok);
  const double rice = 2 * perCycle * std::exp(-4.5);
  ASSERT_EQ(run(RunType::CrossingRate, "Load", ">", "3"), Status::Ok) << shown.text();
  EXPECT_NEAR(rate(), rice, 1e-6 * rice);
  ASSERT_EQ(run(RunType::ProcessProbability, "Load", ">", "3"), Status::Ok) << shown.text();
  const double atStart = std::erfc(3 / std::sqrt(2.0)) / 2;
  EXPECT_NEAR(probability(), 1 - (1 - atStart) * std::exp(-20 * rice / (1 - atStart)), 1e-7);
}

// The strength R is random too, but stays as it is. The rate is the mean over all R.
TEST_F(ContinuousRuns, KeepWhatDoesNotChange) {
  ASSERT_EQ(normal("R", 5, 1), Status::Ok);
  ASSERT_EQ(PICRFV("Margin", "", "Difference", 1, {"R", "Load"}), Status::Ok);
  ASSERT_EQ(run(RunType::CrossingRate, "Margin"), Status::Ok) << shown.text();
  const double exact = perCycle * std::exp(-6.25) / std::sqrt(2.0);
  EXPECT_NEAR(rate(), exact, 1e-4 * exact);
  // With variances 1 + 1: ln rate = ln speed - ln(variance) / 2 - 25 / (2 variance)
  EXPECT_NEAR(by(item::sensitivityRate, "R Mean"), -2.5 * exact, 1e-3 * exact);
  EXPECT_NEAR(by(item::sensitivityRate, "R Stand"), 5.75 * exact, 1e-3 * exact);
  EXPECT_NEAR(by(item::sensitivityRate, "Load Stand"), 5.75 * exact, 1e-3 * exact);
  EXPECT_NEAR(by(item::sensitivityRate, "Speed Stand"), exact, 1e-3 * exact);

  ASSERT_EQ(run(RunType::ProcessProbability, "Margin"), Status::Ok) << shown.text();
  // The mean of the probability for given R, by Simpson's rule. FORM takes it as linear in R.
  double mean = 0;
  constexpr int steps = 2000;
  for (int i = 0; i <= steps; ++i) {
    const double u = -8 + 16.0 * i / steps, r = 5 + u;
    const double atStart = std::erfc(r / std::sqrt(2.0)) / 2;
    const double crossings = 20 * perCycle * std::exp(-r * r / 2);
    const double failed = 1 - (1 - atStart) * std::exp(-crossings / (1 - atStart));
    const double weight = i == 0 || i == steps ? 1 : i % 2 == 0 ? 2 : 4;
    mean += weight * failed * std::exp(-u * u / 2) / std::sqrt(2 * std::numbers::pi);
  }
  mean *= 16.0 / steps / 3;
  EXPECT_NEAR(probability(), mean, 0.1 * mean);
  const double mu = by(item::sensitivityProbability, "R Mean");
  double sides[2];
  for (const int side : {0, 1}) {
    ASSERT_EQ(PICHDV("R", "", "Normal", "Mean-StD", {side == 0 ? 4.99 : 5.01, 1}), Status::Ok);
    ASSERT_EQ(run(RunType::ProcessProbability, "Margin"), Status::Ok);
    sides[side] = probability();
  }
  EXPECT_NEAR(mu, (sides[1] - sides[0]) / 0.02, 0.01 * std::abs(mu));
}

TEST_F(ContinuousRuns, EndWhenTheInnerAnalysisIsInterrupted) {
  ASSERT_EQ(normal("R", 5, 1), Status::Ok);
  ASSERT_EQ(PICRFV("Margin", "", "Difference", 1, {"R", "Load"}), Status::Ok);
  set(optionSettings.onScreen, true);
  set(optionSettings.printsPoints, true);
  set(searchSettings.system.printLevel, 4);
  const auto show = hooks().showMessage;
  hooks().showMessage = [&](MessageKind kind, bool box, std::string_view text) {
    if (text.find("Speed") != std::string_view::npos) QuInterruptSet();
    show(kind, box, text);
  };
  for (const RunType type : {RunType::CrossingRate, RunType::ProcessProbability}) {
    shown.clear();
    EXPECT_EQ(run(type, "Margin"), Status::Interrupted) << shown.text();
    EXPECT_TRUE(wasTold("Terminated"));
    EXPECT_FALSE(wasTold("Variable causing error"));
    EXPECT_FALSE(PIEXOB(ModelObject::Result));
    QuInterruptClear();
  }
}

// A walk: each step adds W to the state before.
class RandomWalks : public Processes {
 protected:
  void SetUp() override {
    ObjectTest::SetUp();
    set(optionSettings.seedOption, OptionSettings::Seeds::Standard);
    set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::All);
    set(optionSettings.monteCarloSamples, 1000);
    ASSERT_EQ(PICRCV("Before", "", 0), Status::Ok);
    ASSERT_EQ(normal("W", 0, 1), Status::Ok);
    ASSERT_EQ(PICRFV("State", "", "Sum", 1, {"Before", "W"}), Status::Ok);
    ASSERT_EQ(PIASPR("W", true), Status::Ok);
    ASSERT_EQ(PIASSU("Before", 1, "State"), Status::Ok);
    ASSERT_EQ(PIASTV("", ProcessTime::DiscreteStart, 0), Status::Ok);
    ASSERT_EQ(PIASTV("", ProcessTime::DiscreteDuration, 9), Status::Ok);
    ASSERT_EQ(PIASTV("", ProcessTime::DiscreteStep, 1), Status::Ok);
  }
};

TEST_F(RandomWalks, SpreadWithTheRootOfTheTime) {
  ASSERT_EQ(run(RunType::ProcessDistribution, "State"), Status::Ok) << shown.text();
  const std::vector<double> times = result().values(item::processTimes);
  const std::vector<double> deviations = result().values(item::deviation);
  const std::vector<double> byMean = result().values(item::sensitivityMean);
  const std::vector<double> byDeviation = result().values(item::sensitivityDeviation);
  ASSERT_EQ(times.size(), 9U);
  ASSERT_EQ(byMean.size(), 27U) << "by Before, and the mean and deviation of W";
  for (std::size_t i = 0; i < 9; ++i) {
    EXPECT_NEAR(times[i], i + 1.0, 1e-12);
    EXPECT_NEAR(deviations[i], std::sqrt(times[i]), 0.08 * std::sqrt(times[i]));
    EXPECT_NEAR(byMean[9 + i], times[i], 1e-8);
    EXPECT_NEAR(byDeviation[18 + i], deviations[i], 1e-8);
  }
  // What only follows from the state moves with it.
  ASSERT_EQ(PICRFV("Double", "", "Product", 1, {2, "Before"}), Status::Ok);
  ASSERT_EQ(run(RunType::ProcessDistribution, "Double"), Status::Ok) << shown.text();
  EXPECT_NEAR(result().value(item::deviation, 5).value_or(0), 4, 0.3);
}

TEST_F(RandomWalks, HaveThePointsOfTheirLengthWhenAStudyMovesTheEnd) {
  ASSERT_EQ(PICRCV("Length", "", 9), Status::Ok);
  ASSERT_EQ(PIASTV("", ProcessTime::DiscreteDuration, "Length"), Status::Ok);
  set(analysisSettings.runsStudies, true);
  ASSERT_EQ(PIASPS(WhichStudy::First, "Length", 1, {4, 16}), Status::Ok) << shown.text();
  ASSERT_EQ(run(RunType::ProcessDistribution, "State"), Status::Ok) << shown.text();
  for (const int step : {1, 2}) {
    const int last = step == 1 ? 4 : 16;
    EXPECT_EQ(currentResult(step).ofMethod().values(item::processTimes).size(), last);
    EXPECT_EQ(currentResult(step).ofMethod().value(item::processTimes, last), last);
    EXPECT_NEAR(currentResult(step).ofMethod().value(item::deviation, last).value_or(0),
                std::sqrt(last), 0.4);
  }
}

TEST_F(RandomWalks, GoOnAsIfTheyHadNeverStopped) {
  set(optionSettings.monteCarloSamples, 300);
  ASSERT_EQ(run(RunType::ProcessDistribution, "State"), Status::Ok);
  const std::vector<double> whole = result().values(item::kurtosis);
  const std::vector<double> slopes = result().values(item::sensitivityDeviation);
  set(optionSettings.monteCarloSamples, 101);
  ASSERT_EQ(run(RunType::ProcessDistribution, "State"), Status::Ok);
  set(optionSettings.monteCarloSamples, 199);
  ASSERT_EQ(continueAnalysis(), Status::Ok) << shown.text();
  EXPECT_EQ(result().value(item::simulations), 300);
  EXPECT_EQ(result().values(item::kurtosis), whole);
  EXPECT_EQ(result().values(item::sensitivityDeviation), slopes);
}

}  // namespace
}  // namespace korvelt

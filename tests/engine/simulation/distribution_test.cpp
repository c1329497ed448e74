#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "distributions/standard_normal.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/simulation/latin_hypercube.h"
#include "engine/simulation/sample_moments.h"
#include "engine/simulation/simulation_fixture.h"

namespace korvelt {
namespace {

TEST(SampleMomentsOfASimulation, AreTheKnownOnes) {
  const MomentEstimates moments = SMPMOM(std::vector<double>{1, 2, undefinedNumber, 3, 4, 10});
  const double exact[] = {4, 3.5355339059327378, 1.697056274847714, 6.152};
  for (std::size_t i = 0; i < 4; ++i) EXPECT_NEAR(moments[i].value_or(0), exact[i], 1e-12);

  const MomentEstimates equal = SMPMOM(std::vector<double>(5, 1000000.1));
  EXPECT_EQ(equal[1], 0);
  EXPECT_FALSE(equal[2]);
  EXPECT_FALSE(SMPMOM({})[0]);
}

TEST(LatinHypercubeDesign, HasOneValueInEachStratum) {
  RandomStream random;
  LatinHypercube design(100, 3);
  ASSERT_EQ(design.LHSAMP(random), Status::Ok);
  std::vector<double> v(3);
  std::vector<int> strata[3];
  for (int i = 0; i < 100; ++i) {
    design.sample(i, v);
    for (int j = 0; j < 3; ++j)
      strata[j].push_back(static_cast<int>(100 * normalProbability(v[j])));
  }
  EXPECT_NE(strata[0], strata[1]);
  for (std::vector<int>& each : strata) {
    std::ranges::sort(each);
    for (int i = 0; i < 100; ++i) EXPECT_EQ(each[i], i);
  }
  const HiddenMessages quiet(Hidden::All);
  EXPECT_EQ(LatinHypercube(100000000, 50).LHSAMP(random), Status::Error) << "40 GB";
}

class DistributionOfAVariable : public SimulationTest {
 protected:
  void SetUp() override {
    SimulationTest::SetUp();
    choose(AnalysisMethod::Form, optionSettings.monteCarloSamples, 1000);
    ASSERT_EQ(normal("X", 10, 2), Status::Ok);
    ASSERT_EQ(create("Line", {{"A", ""}}, "3*A + 1"), Status::Ok);
    ASSERT_EQ(PICRFV("Y", "", "Line", 1, {"X"}), Status::Ok);
  }
  static void method(AnalysisMethod method) { set(analysisSettings.distribution, method); }
  static Status run(std::string_view variable) {
    return PIRUN({.options = DROPTS(RunType::Distribution),
                  .object = {ModelObject::Variable, std::string(variable)}});
  }
};

TEST_F(DistributionOfAVariable, GoesOnAsIfItHadNeverStopped) {
  method(AnalysisMethod::MonteCarlo);
  set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::All);
  ASSERT_EQ(run("Y"), Status::Ok) << shown.text();
  EXPECT_TRUE(wasTold("Number of simulations:                1000")) << shown.text();
  ASSERT_EQ(continueAnalysis(), Status::Ok) << shown.text();
  const std::vector<double> values = currentResult().ofMethod().values(item::simulationValues);
  const std::vector<double> slopes = currentResult().ofMethod().values(item::sensitivityDeviation);
  set(optionSettings.monteCarloSamples, 2000);
  ASSERT_EQ(run("Y"), Status::Ok);
  EXPECT_EQ(currentResult().ofMethod().values(item::simulationValues), values);
  EXPECT_EQ(currentResult().ofMethod().values(item::sensitivityDeviation), slopes);

  const double mean = valueOf(item::mean), deviation = valueOf(item::deviation);
  EXPECT_NEAR(mean, 31, 4 * 6 / std::sqrt(2000));
  EXPECT_NEAR(deviation, 6, 0.4);
  ASSERT_EQ(currentResult().common().values(item::sensitivityParameter).size(), 2U)
      << "mean and deviation";
  EXPECT_NEAR(valueOf(item::sensitivityMean, 1), 3, 1e-6);
  EXPECT_NEAR(valueOf(item::sensitivityMean, 2), (mean - 31) / 2, 1e-6);
  EXPECT_NEAR(valueOf(item::sensitivityDeviation, 1), 0, 1e-6);
  EXPECT_NEAR(valueOf(item::sensitivityDeviation, 2), deviation / 2, 1e-6);
  EXPECT_NEAR(valueOf(item::sensitivitySkewness, 2), 0, 1e-6);
  EXPECT_NEAR(valueOf(item::sensitivityKurtosis, 2), 0, 1e-6);

  const std::string part = currentResult().ofMethod().identification();
  ASSERT_EQ(DAPUIA(part + "Number of Cond Sim", std::vector<int>{1999}), Status::Ok);
  EXPECT_NE(continueAnalysis(), Status::Ok) << "the state is damaged";
}

TEST_F(DistributionOfAVariable, ByLatinHypercube) {
  method(AnalysisMethod::LatinHypercube);
  ASSERT_EQ(PICRDV("U", "", "Uniform", "Limits", {0, 1}), Status::Ok) << shown.text();
  ASSERT_EQ(run("U"), Status::Ok) << shown.text();
  const std::vector<double> sorted = currentResult().ofMethod().values(item::sortedSimulations);
  ASSERT_EQ(sorted.size(), 100U);
  for (int i = 0; i < 100; ++i) EXPECT_EQ(static_cast<int>(100 * sorted[i]), i);
  EXPECT_NEAR(valueOf(item::mean), 0.5, 0.005);
}

TEST_F(DistributionOfAVariable, ByMeanValueForm) {
  method(AnalysisMethod::MeanValueForm);
  for (const char* name : {"A", "B"}) ASSERT_EQ(normal(name, 0, 1), Status::Ok);
  ASSERT_EQ(create("Plane", {{"A", ""}, {"B", ""}}, "2*A + B"), Status::Ok);
  ASSERT_EQ(PICRFV("P", "", "Plane", 1, {"A", "B"}), Status::Ok);
  for (const int gradients : {1, 3}) {
    set(optionSettings.meanValueGradients, gradients);
    ASSERT_EQ(run("P"), Status::Ok) << shown.text();
    const std::vector<double> fractiles = currentResult().ofMethod().values(item::fractiles);
    ASSERT_EQ(fractiles.size(), 19U);
    for (int i = 0; i < 19; ++i) EXPECT_NEAR(fractiles[i], (i - 9) * 0.577985776, 1e-7);
    EXPECT_NEAR(currentResult().ofMethod().value(item::probabilities).value_or(0), 0.01, 1e-12);
  }
  EXPECT_NE(continueAnalysis(), Status::Ok);
}

// Of two independent variables one is cut at its mean: that takes it 2 sqrt(2/pi) down.
TEST_F(DistributionOfAVariable, HasAllCoordinatesOnACondition) {
  ASSERT_EQ(normal("Z", 5, 1), Status::Ok);
  ASSERT_EQ(PICRFV("PAIR", "", "Sequence", 2, {"Z", "X"}), Status::Ok) << shown.text();
  ASSERT_EQ(PIRUN({.options = DROPTS(RunType::Distribution),
                   .object = {ModelObject::Variable, "PAIR"},
                   .condition = AnalysedObject{ModelObject::Variable, "X", "<", "10"}}),
            Status::Ok)
      << shown.text();
  EXPECT_NEAR(valueOf(item::mean, 1), 5, 0.2);
  EXPECT_NEAR(valueOf(item::mean, 2), 10 - 2 * std::sqrt(2 / std::acos(-1.0)), 0.2);
  const auto names = RPOBNM(currentResult(), 2);
  ASSERT_TRUE(names);
  EXPECT_EQ(names->coordinates, (std::vector<std::string>{"PAIR-1", "PAIR-2"}));
}

// The mean of X moves those of its values that meet the condition, and which do.
TEST_F(DistributionOfAVariable, HasNoSensitivityToWhatDecidesTheCondition) {
  ASSERT_EQ(normal("Z", 5, 1), Status::Ok);
  for (const char* name : {"X", "Z"}) ASSERT_EQ(PIASSC(name, 1, true), Status::Ok);
  ASSERT_EQ(PICRFV("SUM", "", "Sum", 1, {"X", "Z"}), Status::Ok);
  ASSERT_EQ(PIRUN({.options = DROPTS(RunType::Distribution),
                   .object = {ModelObject::Variable, "SUM"},
                   .condition = AnalysedObject{ModelObject::Variable, "X", "<", "10"}}),
            Status::Ok);
  std::vector<QuantitySensitivity> found;
  ASSERT_TRUE(PIGESN(currentResult(0), "Mean", found));
  ASSERT_EQ(found.size(), 2U);
  EXPECT_FALSE(found[0].derivative);
  EXPECT_NEAR(found[1].derivative.value_or(0), 1, 1e-9);
}

}  // namespace
}  // namespace korvelt

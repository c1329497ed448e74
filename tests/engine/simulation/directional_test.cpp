#include <cmath>

#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/simulation/simulation_fixture.h"

namespace korvelt {
namespace {

class DirectionalSimulations : public SimulationTest {
 protected:
  void SetUp() override {
    SimulationTest::SetUp();
    choose(AnalysisMethod::DirectionalSimulation, optionSettings.directional.maxSamples, 20);
  }

  // limit - the sum of squares of so many normal variables, below 0
  void makeSphere(int n, double limit) {
    std::vector<FunctionLabel> arguments;
    InputValues inputs;
    std::string formula = std::to_string(limit);
    for (int i = 1; i <= n; ++i) {
      const std::string name = "X" + std::to_string(i);
      ASSERT_EQ(normal(name, 0, 1), Status::Ok);
      arguments.push_back({"A" + std::to_string(i), ""});
      inputs.emplace_back(name);
      formula += " - A" + std::to_string(i) + "**2";
    }
    ASSERT_EQ(create("Sphere", arguments, formula), Status::Ok) << shown.text();
    ASSERT_EQ(PICRFV("G", "", "Sphere", 1, inputs), Status::Ok) << shown.text();
    ASSERT_EQ(PICRSE("FAR", "", "G", "<", 0), Status::Ok);
  }
};

// Each ray is like any other.
TEST_F(DirectionalSimulations, AreExactForASphere) {
  makeSphere(10, 16);
  for (const int directions : {1, 2, 3, 4, 5}) {
    set(optionSettings.directions, directions);
    ASSERT_EQ(run("FAR"), Status::Ok) << shown.text();
    EXPECT_NEAR(probability(), 0.0996324005, 1e-7);
    EXPECT_NEAR(deviation(), 0, 1e-8);
  }
}

TEST_F(DirectionalSimulations, SearchFarEnoughInManyDimensions) {
  makeSphere(50, 90);
  ASSERT_EQ(run("FAR"), Status::Ok) << shown.text();
  EXPECT_NEAR(probability(), 4.492462206e-04, 1e-9);
}

// The event lies between two radii within one step.
TEST_F(DirectionalSimulations, FindARingBetweenTwoSteps) {
  for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), Status::Ok);
  ASSERT_EQ(create("Ring", {{"A", ""}, {"B", ""}}, "(SQRT(A**2 + B**2) - 2.22)**2 - 0.01"),
            Status::Ok)
      << shown.text();
  ASSERT_EQ(PICRFV("G", "", "Ring", 1, {"X", "Y"}), Status::Ok);
  ASSERT_EQ(PICRSE("IN", "", "G", "<", 0), Status::Ok);
  ASSERT_EQ(run("IN"), Status::Ok) << shown.text();
  EXPECT_NEAR(probability(), 0.0378952248, 1e-6);
}

// Where single events overlap for less than a step, and where one begins again behind another.
TEST_F(DirectionalSimulations, FindAllPartsOfASystem) {
  for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), Status::Ok);
  ASSERT_EQ(PICRFV("TOTAL", "", "Sum", 1, {"X", "Y"}), Status::Ok);
  const auto single = [](const char* name, const char* variable, const char* relation,
                         double limit) {
    ASSERT_EQ(PICRSE(name, "", variable, relation, limit), Status::Ok);
  };
  single("X>1", "X", ">", 1), single("X>1.2", "X", ">", 1.2), single("X>3", "X", ">", 3);
  single("X<1.3", "X", "<", 1.3), single("X<2", "X", "<", 2);
  single("Y>1", "Y", ">", 1), single("SUM", "TOTAL", "<", 2.5);
  ASSERT_EQ(PICRCE(EventType::Intersection, "STRIP", "", {"X>1.2", "X<1.3"}), Status::Ok);
  ASSERT_EQ(PICRCE(EventType::Intersection, "TRIANGLE", "", {"X>1", "Y>1", "SUM"}), Status::Ok);
  ASSERT_EQ(PICRCE(EventType::Union, "APART", "", {"X<2", "X>3"}), Status::Ok);
  ASSERT_EQ(PICRCE(EventType::Conditioned, "GIVEN", "", {"APART", "X>1"}), Status::Ok);
  set(optionSettings.directional.maxSamples, 1000);
  const std::pair<const char*, double> cases[] = {
      {"STRIP", 1.82692e-2}, {"TRIANGLE", 5.0820e-3}, {"GIVEN", 0.865115}};
  for (const auto& [event, exact] : cases) {
    ASSERT_EQ(run(event), Status::Ok) << shown.text();
    EXPECT_NEAR(probability(), exact, 4 * deviation() + 1e-6) << event;
  }
}

// At 0 an event does not happen, also where the limit state stays there.
TEST_F(DirectionalSimulations, CountZeroAsNotHappening) {
  ASSERT_EQ(normal("LOAD", 5, 1), Status::Ok);
  ASSERT_EQ(normal("CAPACITY", 6, 1), Status::Ok);
  ASSERT_EQ(create("Over", {{"A", ""}, {"B", ""}}, "MAXIMUM(A - B, 0)"), Status::Ok)
      << shown.text();
  ASSERT_EQ(PICRFV("EXCESS", "", "Over", 1, {"LOAD", "CAPACITY"}), Status::Ok);
  ASSERT_EQ(PICRDV("N", "", "Poisson", "Mean", {2}), Status::Ok);
  ASSERT_EQ(PICRSE("OVERLOAD", "", "EXCESS", ">", 0), Status::Ok);
  ASSERT_EQ(PICRSE("MANY", "", "N", ">", 3), Status::Ok);
  ASSERT_EQ(PICRSE("FEW", "", "N", "<", 3), Status::Ok);
  set(optionSettings.directional.maxSamples, 500);
  const std::pair<const char*, double> cases[] = {
      {"OVERLOAD", 0.239750}, {"MANY", 0.142877}, {"FEW", 0.676676}};
  for (const auto& [event, exact] : cases) {
    ASSERT_EQ(run(event), Status::Ok) << shown.text();
    EXPECT_NEAR(probability(), exact, 4 * deviation() + 1e-6) << event;
  }
}

// A normal variable has negative values, for which the limit state has none.
TEST_F(DirectionalSimulations, EndALineWhereVariablesHaveNoValues) {
  ASSERT_EQ(normal("FACTOR", 1, 0.2), Status::Ok);
  ASSERT_EQ(create("Margin", {{"A", ""}}, "Log(A) + 1.2"), Status::Ok) << shown.text();
  ASSERT_EQ(PICRFV("G", "", "Margin", 1, {"FACTOR"}), Status::Ok);
  ASSERT_EQ(PICRSE("FAILS", "", "G", "<", 0), Status::Ok);
  for (const int search : {1, 2, 3}) {
    DACHIC("PROB SIM DIS", search);
    ASSERT_EQ(run("FAILS"), Status::Ok) << shown.text();
    EXPECT_NEAR(probability(), 2.38e-4, 1e-6) << search;
  }
}

TEST_F(DirectionalSimulations, RefuseToSearchWithoutAStep) {
  makeSphere(2, 16);
  set(optionSettings.directionalStep, 0);
  EXPECT_NE(run("FAR"), Status::Ok);
  EXPECT_NE(shown.text().find("step length"), std::string::npos) << shown.text();
}

TEST_F(DirectionalSimulations, WriteIntermediateResults) {
  ASSERT_EQ(normal("X", 0, 1), Status::Ok);
  ASSERT_EQ(PICRSE("HIGH", "", "X", ">", 3), Status::Ok);
  set(optionSettings.directional.maxSamples, 1);
  ASSERT_EQ(run("HIGH"), Status::Ok);
  EXPECT_TRUE(historyLines().empty());
  set(searchSettings.plain.printLevel, 2);
  ASSERT_EQ(run("HIGH"), Status::Ok);
  const std::vector<std::string> lines = historyLines();
  ASSERT_EQ(lines.size(), 4);
  EXPECT_NE(lines[0].find("Solution point:"), std::string::npos) << lines[0];
  EXPECT_NE(lines[0].find("3.00000"), std::string::npos) << lines[0];
  EXPECT_EQ(lines[3], "Observation      1: 1.349898E-03");
}

TEST_F(DirectionalSimulations, TellSensitivities) {
  ASSERT_EQ(normal("X", 0, 1), Status::Ok);
  ASSERT_EQ(PICRSE("HIGH", "", "X", ">", 3), Status::Ok);
  set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::All);
  ASSERT_EQ(run("HIGH"), Status::Ok) << shown.text();
  EXPECT_NEAR(probability(), 1.34989803e-3, 1e-9);
  EXPECT_NEAR(valueOf(item::sensitivityProbability, 1), 4.43184841e-3, 1e-8);
  EXPECT_NEAR(valueOf(item::sensitivityProbability, 2), 1.32955452e-2, 1e-8);
  EXPECT_NEAR(valueOf(item::sensitivityBeta, 1), -1, 1e-5);
  EXPECT_NEAR(valueOf(item::sensitivityLogProbability, 1), 1.42583163, 1e-5);
  EXPECT_NEAR(valueOf(item::importance), 100, 1e-9);

  // Through the medians of several variables no direction tells them.
  ASSERT_EQ(normal("Y", 0, 1), Status::Ok);
  ASSERT_EQ(PICRFV("TOTAL", "", "Sum", 1, {"X", "Y"}), Status::Ok);
  ASSERT_EQ(PICRSE("HALF", "", "TOTAL", ">", 0), Status::Ok);
  ASSERT_EQ(run("HALF"), Status::Ok) << shown.text();
  EXPECT_NEAR(probability(), 0.5, 1e-6);
  EXPECT_TRUE(std::isnan(valueOf(item::sensitivityProbability, 1)));

  // The complement has the opposite ones.
  ASSERT_EQ(PICRSE("LOW", "", "X", "<", 3), Status::Ok);
  ASSERT_EQ(run("LOW"), Status::Ok);
  EXPECT_NEAR(probability(), 1 - 1.34989803e-3, 1e-9);
  EXPECT_NEAR(valueOf(item::sensitivityProbability, 1), -4.43184841e-3, 1e-8);
}

TEST_F(DirectionalSimulations, OnAConditionGoOnAsIfTheyHadNeverStopped) {
  for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), Status::Ok);
  ASSERT_EQ(PIASCO({"X", "Y"}, CorrelationOf::Fractiles, 0.5), Status::Ok);
  set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::All);
  AnalysisRequest request{.object = {ModelObject::Variable, "X", ">", "1.5"},
                          .condition = AnalysedObject{ModelObject::Variable, "Y", ">", "0.5"}};
  set(optionSettings.directional.maxSamples, 300);  // when it goes on
  request.options.directional.maxSamples = 300;
  ASSERT_EQ(PIRUN(request), Status::Ok) << shown.text();
  ASSERT_EQ(continueAnalysis(), Status::Ok) << shown.text();
  const double continued = probability(), slope = valueOf(item::sensitivityProbability);
  request.options.directional.maxSamples = 600;
  ASSERT_EQ(PIRUN(request), Status::Ok);
  EXPECT_EQ(probability(), continued);
  EXPECT_NEAR(valueOf(item::sensitivityProbability), slope, 1e-12);
  EXPECT_NEAR(probability(), 0.151801710, 4 * deviation());
  EXPECT_LT(deviation(), 0.01);
}

}  // namespace
}  // namespace korvelt

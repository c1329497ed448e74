#include <cmath>

#include "engine/simulation/simulation_fixture.h"

namespace korvelt {
namespace {

class DirectionalSimulations : public SimulationTest {
 protected:
  void SetUp() override {
    SimulationTest::SetUp();
    choose(AnalysisMethod::DirectionalSimulation, "PROB SIM DIN", 20);
  }

  // limit - the sum of squares of so many normal variables, below 0
  void makeSphere(int n, double limit) {
    std::vector<FunctionLabel> arguments;
    InputValues inputs;
    std::string formula = std::to_string(limit);
    for (int i = 1; i <= n; ++i) {
      const std::string name = "X" + std::to_string(i);
      ASSERT_EQ(normal(name, 0, 1), 0);
      arguments.push_back({"A" + std::to_string(i), ""});
      inputs.emplace_back(name);
      formula += " - A" + std::to_string(i) + "**2";
    }
    ASSERT_EQ(create("Sphere", arguments, formula), 0) << shown.text();
    ASSERT_EQ(PICRFV("G", "", "Sphere", 1, inputs), 0) << shown.text();
    ASSERT_EQ(PICRSE("FAR", "", "G", "<", 0), 0);
  }
};

// Each ray is like any other.
TEST_F(DirectionalSimulations, AreExactForASphere) {
  makeSphere(10, 16);
  for (const int directions : {1, 2, 3, 4, 5}) {
    DACHIC("PROB SIM DIM", directions);
    ASSERT_EQ(run("FAR"), 0) << shown.text();
    EXPECT_NEAR(probability(), 0.0996324005, 1e-7);
    EXPECT_NEAR(deviation(), 0, 1e-8);
  }
}

TEST_F(DirectionalSimulations, SearchFarEnoughInManyDimensions) {
  makeSphere(50, 90);
  ASSERT_EQ(run("FAR"), 0) << shown.text();
  EXPECT_NEAR(probability(), 4.492462206e-04, 1e-9);
}

// The event lies between two radii within one step.
TEST_F(DirectionalSimulations, FindARingBetweenTwoSteps) {
  for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), 0);
  ASSERT_EQ(create("Ring", {{"A", ""}, {"B", ""}}, "(SQRT(A**2 + B**2) - 2.22)**2 - 0.01"), 0)
      << shown.text();
  ASSERT_EQ(PICRFV("G", "", "Ring", 1, {"X", "Y"}), 0);
  ASSERT_EQ(PICRSE("IN", "", "G", "<", 0), 0);
  ASSERT_EQ(run("IN"), 0) << shown.text();
  EXPECT_NEAR(probability(), 0.0378952248, 1e-6);
}

TEST_F(DirectionalSimulations, RefuseToSearchWithoutAStep) {
  makeSphere(2, 16);
  DACHDC("PROB SIM DSTP", 0);
  EXPECT_NE(run("FAR"), 0);
  EXPECT_NE(shown.text().find("step length"), std::string::npos) << shown.text();
}

TEST_F(DirectionalSimulations, TellSensitivities) {
  ASSERT_EQ(normal("X", 0, 1), 0);
  ASSERT_EQ(PICRSE("HIGH", "", "X", ">", 3), 0);
  DACHIC("CAL PAR SENS", 3);
  ASSERT_EQ(run("HIGH"), 0) << shown.text();
  EXPECT_NEAR(probability(), 1.34989803e-3, 1e-9);
  EXPECT_NEAR(valueOf(item::sensitivityProbability, 1), 4.43184841e-3, 1e-8);
  EXPECT_NEAR(valueOf(item::sensitivityProbability, 2), 1.32955452e-2, 1e-8);
  EXPECT_NEAR(valueOf(item::sensitivityBeta, 1), -1, 1e-5);
  EXPECT_NEAR(valueOf(item::sensitivityLogProbability, 1), 1.42583163, 1e-5);
  EXPECT_NEAR(valueOf(item::importance), 100, 1e-9);

  // The complement has the opposite ones.
  ASSERT_EQ(PICRSE("LOW", "", "X", "<", 3), 0);
  ASSERT_EQ(run("LOW"), 0);
  EXPECT_NEAR(probability(), 1 - 1.34989803e-3, 1e-9);
  EXPECT_NEAR(valueOf(item::sensitivityProbability, 1), -4.43184841e-3, 1e-8);
}

TEST_F(DirectionalSimulations, OnAConditionGoOnAsIfTheyHadNeverStopped) {
  for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), 0);
  ASSERT_EQ(PIASCO({"X", "Y"}, CorrelationOf::Fractiles, 0.5), 0);
  DACHIC("CAL PAR SENS", 3);
  const AnalysisRequest request{
      .object = {ModelObject::Variable, "X", ">", "1.5"},
      .condition = AnalysedObject{ModelObject::Variable, "Y", ">", "0.5"}};
  DACHIC("PROB SIM DIN", 300);
  ASSERT_EQ(PIRUN(request), 0) << shown.text();
  ASSERT_EQ(continueAnalysis(), 0) << shown.text();
  const double continued = probability(), slope = valueOf(item::sensitivityProbability);
  DACHIC("PROB SIM DIN", 600);
  ASSERT_EQ(PIRUN(request), 0);
  EXPECT_EQ(probability(), continued);
  EXPECT_NEAR(valueOf(item::sensitivityProbability), slope, 1e-12);
  EXPECT_NEAR(probability(), 0.151801710, 4 * deviation());
  EXPECT_LT(deviation(), 0.01);
}

}  // namespace
}  // namespace korvelt

#include <cmath>

#include "engine/basis/option_settings.h"
#include "engine/simulation/simulation_fixture.h"

namespace korvelt {
namespace {

class AxisOrthogonalSimulations : public SimulationTest {
 protected:
  void SetUp() override {
    SimulationTest::SetUp();
    choose(AnalysisMethod::AxisOrthogonalSimulation, optionSettings.axisOrthogonal.maxSamples,
           1000);
    set(searchSettings.plain.sqpalAccuracy, 1e-10);
    for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), Status::Ok);
  }
};

TEST_F(AxisOrthogonalSimulations, CorrectTheFirstOrderProbability) {
  ASSERT_EQ(create("Bowl", {{"A", ""}, {"B", ""}}, "3 - A + 0.2*B**2"), Status::Ok);
  ASSERT_EQ(PICRFV("G", "", "Bowl", 1, {"X", "Y"}), Status::Ok);
  ASSERT_EQ(PICRSE("LIKELY", "", "G", ">", 0), Status::Ok);
  ASSERT_EQ(PICRSE("E", "", "G", "<", 0), Status::Ok);
  for (const int density : {1, 2}) {
    for (const int search : {1, 2, 3}) {
      set(optionSettings.axisOrthogonalDensity, density);
      set(optionSettings.axisOrthogonalSearch, search);
      ASSERT_EQ(run("LIKELY"), Status::Ok) << shown.text();
      EXPECT_NEAR(1 - probability(), 8.78768458e-4, 4 * deviation());
      ASSERT_EQ(run("E"), Status::Ok) << shown.text();
      EXPECT_NEAR(valueOf(item::probabilityForm), 1.34989803e-3, 1e-8);
      EXPECT_NEAR(probability(), 8.78768458e-4, 4 * deviation());
      EXPECT_LT(deviation(), 2e-5);
    }
  }
  const double before = valueOf(item::simulationValues, 1000);
  ASSERT_EQ(continueAnalysis(), Status::Ok) << shown.text();
  EXPECT_EQ(valueOf(item::simulationValues, 1000), before);
  EXPECT_EQ(currentResult().ofMethod().value(item::simulations), 2000);
}

// FORM takes the second event for a half plane.
TEST_F(AxisOrthogonalSimulations, TakeAwayNoMoreThanThereIs) {
  ASSERT_EQ(create("Narrow", {{"A", ""}, {"B", ""}}, "2 - B + 300*(A - 1)**2"), Status::Ok);
  ASSERT_EQ(PICRFV("G", "", "Narrow", 1, {"X", "Y"}), Status::Ok);
  ASSERT_EQ(PICRSE("E1", "", "X", ">", 1), Status::Ok);
  ASSERT_EQ(PICRSE("E2", "", "G", "<", 0), Status::Ok);
  ASSERT_EQ(PICRCE(EventType::Intersection, "BOTH", "", {"E1", "E2"}), Status::Ok);
  set(optionSettings.axisOrthogonal.maxSamples, 8);
  ASSERT_EQ(run("BOTH"), Status::Ok) << shown.text();
  EXPECT_EQ(probability(), 0);
  EXPECT_GT(deviation(), 0);
}

TEST_F(AxisOrthogonalSimulations, FindBandsWithinAStep) {
  const std::vector<FunctionLabel> arguments{{"A", ""}, {"B", ""}};
  ASSERT_EQ(create("Straight", arguments, "ABS(A - 2.1 - 0.1*B) - 0.1"), Status::Ok)
      << shown.text();
  ASSERT_EQ(create("Bent", arguments, "(B - 2 - 0.2*A**2)*(B - 2.2 - 0.2*A**2)"), Status::Ok);
  const std::pair<const char*, double> cases[] = {{"Straight", 8.9959e-3}, {"Bent", 6.4213e-3}};
  for (const auto& [function, exact] : cases) {
    const std::string variable = std::string("OF") + function;
    ASSERT_EQ(PICRFV(variable, "", function, 1, {"X", "Y"}), Status::Ok);
    ASSERT_EQ(PICRSE(function, "", variable, "<", 0), Status::Ok);
    for (const int search : {2, 3}) {
      set(optionSettings.axisOrthogonalSearch, search);
      ASSERT_EQ(run(function), Status::Ok) << shown.text();
      EXPECT_NEAR(probability(), exact, 4 * deviation() + 1e-6) << function << search;
    }
  }
}

TEST_F(AxisOrthogonalSimulations, OfAnIntersection) {
  set(searchSettings.plain.sqpalAccuracy, 1e-6);
  const std::vector<FunctionLabel> arguments{{"A", ""}, {"B", ""}};
  ASSERT_EQ(create("F1", arguments, "2 - (SQRT(3)/2*A + B/2)"), Status::Ok) << shown.text();
  ASSERT_EQ(create("F2", arguments, "2 + 0.3*B**2 - (SQRT(3)/2*A - B/2)"), Status::Ok);
  ASSERT_EQ(PICRFV("G1", "", "F1", 1, {"X", "Y"}), Status::Ok);
  ASSERT_EQ(PICRFV("G2", "", "F2", 1, {"X", "Y"}), Status::Ok);
  ASSERT_EQ(PICRSE("E1", "", "G1", "<", 0), Status::Ok);
  ASSERT_EQ(PICRSE("E2", "", "G2", "<", 0), Status::Ok);
  ASSERT_EQ(PICRCE(EventType::Intersection, "BOTH", "", {"E1", "E2"}), Status::Ok);
  for (const int density : {1, 2}) {
    set(optionSettings.axisOrthogonalDensity, density);
    ASSERT_EQ(run("BOTH"), Status::Ok) << shown.text();
    EXPECT_NEAR(valueOf(item::probabilityForm), 4.05294624e-3, 1e-6);
    EXPECT_NEAR(probability(), 3.64854060e-3, 4 * deviation());
    EXPECT_LT(deviation(), 2e-4);
  }
}

}  // namespace
}  // namespace korvelt

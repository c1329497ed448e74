#include <cmath>

#include "engine/basis/option_settings.h"
#include "engine/simulation/simulation_fixture.h"

namespace korvelt {
namespace {

class DesignPointSimulations : public SimulationTest {
 protected:
  void SetUp() override {
    SimulationTest::SetUp();
    choose(AnalysisMethod::DesignPointSimulation, optionSettings.designPoint.maxSamples, 1000);
    set(searchSettings.plain.sqpalAccuracy, 1e-10);
    for (const char* name : {"X", "Y"}) ASSERT_EQ(normal(name, 0, 1), Status::Ok);
  }
};

TEST_F(DesignPointSimulations, GoOnAsIfTheyHadNeverStopped) {
  ASSERT_EQ(PICRSE("HIGH", "", "X", ">", 3), Status::Ok);
  ASSERT_EQ(run("HIGH"), Status::Ok) << shown.text();
  EXPECT_EQ(currentResult().ofMethod().value(item::simulationCounts), 479);
  EXPECT_NEAR(probability(), 1.23773e-3, 1e-7);
  EXPECT_NEAR(deviation(), 7.6924e-5, 1e-8);
  EXPECT_NEAR(valueOf(item::probabilityForm), 1.34990e-3, 1e-7);

  ASSERT_EQ(continueAnalysis(), Status::Ok) << shown.text();
  const double continued = probability();
  set(optionSettings.designPoint.maxSamples, 2000);
  ASSERT_EQ(run("HIGH"), Status::Ok);
  EXPECT_EQ(probability(), continued);
}

// Samples that carry the weight of a likely event hardly ever come: those of its opposite do.
TEST_F(DesignPointSimulations, OfALikelyEvent) {
  ASSERT_EQ(PICRSE("LIKELY", "", "X", ">", -3), Status::Ok);
  ASSERT_EQ(run("LIKELY"), Status::Ok) << shown.text();
  EXPECT_NEAR(probability(), 1 - 1.34990e-3, 4 * deviation());
  EXPECT_LT(deviation(), 1e-4);
}

TEST_F(DesignPointSimulations, OnACondition) {
  ASSERT_EQ(PIASCO({"X", "Y"}, CorrelationOf::Fractiles, 0.5), Status::Ok);
  set(optionSettings.designPoint.maxSamples, 5000);
  ASSERT_EQ(PIRUN({.object = {ModelObject::Variable, "X", ">", "1.5"},
                   .condition = AnalysedObject{ModelObject::Variable, "Y", ">", "0.5"}}),
            Status::Ok)
      << shown.text();
  EXPECT_NEAR(probability(), 0.151801710, 4 * deviation());
  EXPECT_LT(deviation(), 0.01);
}

}  // namespace
}  // namespace korvelt

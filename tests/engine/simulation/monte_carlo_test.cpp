#include <cmath>

#include "base/hooks.h"
#include "base/interrupt.h"
#include "engine/basis/option_settings.h"
#include "engine/simulation/simulation_fixture.h"

namespace korvelt {
namespace {

class MonteCarloProbability : public SimulationTest {
 protected:
  void SetUp() override {
    SimulationTest::SetUp();
    choose(AnalysisMethod::MonteCarlo, optionSettings.monteCarlo.maxSamples, 1000);
    ASSERT_EQ(normal("X", 0, 1), Status::Ok);
    ASSERT_EQ(PICRSE("HIGH", "", "X", ">", 2), Status::Ok);
  }
  static int hits() {
    return currentResult().ofMethod().value(item::simulationCounts).value_or(-1);
  }
};

TEST_F(MonteCarloProbability, GoesOnAsIfItHadNeverStopped) {
  ASSERT_EQ(run("HIGH"), Status::Ok) << shown.text();
  EXPECT_EQ(hits(), 24);
  EXPECT_NEAR(probability(), 0.024, 1e-12);
  EXPECT_NEAR(deviation(), 4.83983e-3, 1e-8);
  EXPECT_TRUE(wasTold("New simulations completed:            750")) << shown.text();
  EXPECT_TRUE(wasTold("Number of simulations:               1000"));
  EXPECT_TRUE(wasTold("Estimated probability:         2.4000E-02"));

  ASSERT_EQ(continueAnalysis(), Status::Ok) << shown.text();
  EXPECT_TRUE(wasTold("Continuing Monte Carlo simulation from 1000 simulations")) << shown.text();
  const double continued = probability();
  EXPECT_EQ(hits(), 49);
  EXPECT_NEAR(deviation(), 3.45686e-3, 1e-8);

  set(optionSettings.monteCarlo.maxSamples, 2000);
  ASSERT_EQ(run("HIGH"), Status::Ok);
  EXPECT_EQ(hits(), 49);
  EXPECT_EQ(probability(), continued);
}

// P(X > 1.5 and Y > 0.5) / P(Y > 0.5)
TEST_F(MonteCarloProbability, OnACondition) {
  ASSERT_EQ(normal("Y", 0, 1), Status::Ok);
  ASSERT_EQ(PIASCO({"X", "Y"}, CorrelationOf::Fractiles, 0.5), Status::Ok);
  set(optionSettings.monteCarlo.maxSamples, 20000);
  for (const int sampling : {1, 2}) {  // the same, with weights of 1
    set(optionSettings.adjustedMonteCarlo, sampling);
    ASSERT_EQ(PIRUN({.object = {ModelObject::Variable, "X", ">", "1.5"},
                     .condition = AnalysedObject{ModelObject::Variable, "Y", ">", "0.5"}}),
              Status::Ok)
        << shown.text();
    EXPECT_NEAR(probability(), 0.151801710, 4 * deviation());
    EXPECT_NEAR(deviation(), std::sqrt(0.1518 * 0.8482 / (20000 * 0.3085)), 2e-4);
  }
}

TEST_F(MonteCarloProbability, FromStrataAndDensities) {
  set(optionSettings.adjustedMonteCarlo, 2);
  AssignedStrata strata;
  strata.kind = AssignedStrata::Kind::Probabilities;
  strata.probabilities = {{0, 0.9, 1}, {0, 1, 1}};
  ASSERT_EQ(setPISTRA("X", strata), Status::Ok) << shown.text();
  ASSERT_EQ(PICRSE("TENTH", "", "X", ">", 1.28155), Status::Ok);
  ASSERT_EQ(run("TENTH"), Status::Ok) << shown.text();
  EXPECT_EQ(hits(), 479);
  EXPECT_NEAR(probability(), 0.0958, 1e-9);
  EXPECT_NEAR(deviation(), 3.16107e-3, 1e-8);
}

// The strata are those of Y itself, whatever X tells of it: nothing of the event is left out.
TEST_F(MonteCarloProbability, FromStrataOfACorrelatedVariable) {
  set(optionSettings.adjustedMonteCarlo, 2);
  ASSERT_EQ(normal("Y", 0, 1), Status::Ok);
  ASSERT_EQ(PIASCO({"X", "Y"}, CorrelationOf::Fractiles, 0.9), Status::Ok);
  AssignedStrata strata;
  strata.kind = AssignedStrata::Kind::Probabilities;
  strata.probabilities = {{0.9, 1}, {0, 1}};
  for (const char* name : {"X", "Y"}) {
    ASSERT_EQ(setPISTRA(name, strata), Status::Ok) << shown.text();
    ASSERT_EQ(PICRSE(std::string("HIGH") + name, "", name, ">", 1.5), Status::Ok);
    ASSERT_EQ(run(std::string("HIGH") + name), Status::Ok) << shown.text();
    EXPECT_NEAR(probability(), 0.0668072, 4 * deviation());
    EXPECT_LT(deviation(), 0.01);
    ASSERT_EQ(setPISTRA(name, {}), Status::Ok);
  }
}

// A density counts in standard normal coordinates, not in the units of the variable.
TEST_F(MonteCarloProbability, SaysWhenADensityMissesTheVariable) {
  set(optionSettings.adjustedMonteCarlo, 2);
  ASSERT_EQ(normal("LOAD", 20, 2), Status::Ok);
  ASSERT_EQ(normal("THERE", 1.5, 1.25), Status::Ok);
  ASSERT_EQ(normal("NOWHERE", 23, 2.5), Status::Ok);
  ASSERT_EQ(PICRSE("HEAVY", "", "LOAD", ">", 23), Status::Ok);
  ASSERT_EQ(PIASSD("LOAD", "THERE"), Status::Ok);
  ASSERT_EQ(run("HEAVY"), Status::Ok) << shown.text();
  EXPECT_NEAR(probability(), 0.0668072, 4 * deviation());
  EXPECT_FALSE(wasTold("The simulation density of LOAD lies"));
  ASSERT_EQ(PIASSD("LOAD", "NOWHERE"), Status::Ok);
  ASSERT_EQ(run("HEAVY"), Status::Ok);
  EXPECT_TRUE(wasTold("The simulation density of LOAD lies")) << shown.text();
}

TEST_F(MonteCarloProbability, StopsWhenItIsAccurateEnough) {
  set(optionSettings.monteCarlo.maxSamples, 100000);
  set(optionSettings.monteCarlo.variation, 0.1);
  ASSERT_EQ(run("HIGH"), Status::Ok);
  EXPECT_TRUE(wasTold("Desired coefficient of variation has been reached")) << shown.text();
  EXPECT_NEAR(deviation() / probability(), 0.1, 1e-3);
}

TEST_F(MonteCarloProbability, TellsThatNothingWasHit) {
  ASSERT_EQ(PICRSE("NEVER", "", "X", ">", 30), Status::Ok);
  ASSERT_EQ(run("NEVER"), Status::Ok);
  EXPECT_EQ(probability(), 0);
  EXPECT_EQ(deviation(), -1);
  EXPECT_TRUE(wasTold("Standard dev. of Probability:   Undefined")) << shown.text();
}

TEST_F(MonteCarloProbability, InterruptedLeavesTheLastResult) {
  ASSERT_EQ(run("HIGH"), Status::Ok);
  const auto show = hooks().showMessage;
  hooks().showMessage = [&](MessageKind kind, bool box, std::string_view text) {
    if (text.find("New simulations completed") != std::string_view::npos) QuInterruptSet();
    show(kind, box, text);
  };
  EXPECT_EQ(continueAnalysis(), Status::Interrupted);
  hooks().showMessage = show;
  QuInterruptClear();
  EXPECT_TRUE(wasTold("Terminated")) << shown.text();
  EXPECT_EQ(hits(), 24);
  ASSERT_EQ(continueAnalysis(), Status::Ok);
  EXPECT_EQ(hits(), 49);
}

TEST_F(MonteCarloProbability, RefusesADamagedState) {
  ASSERT_EQ(run("HIGH"), Status::Ok);
  const std::string part = currentResult().ofMethod().identification();
  ASSERT_EQ(DAPUIA(part + "Random seeds", std::vector<int>{1}), Status::Ok);
  ASSERT_EQ(DAPUIA(part + "Simulations", std::vector<int>{2000}), Status::Ok);
  EXPECT_NE(continueAnalysis(), Status::Ok);
  EXPECT_TRUE(wasTold("Cannot access selected results:")) << shown.text();
}

}  // namespace
}  // namespace korvelt

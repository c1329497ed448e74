#include "engine/model/model_fixture.h"

namespace korvelt {
namespace {

using testing::ElementsAre;

class DiscreteProcesses : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("Noise", 0, 1), Status::Ok);
    ASSERT_EQ(normal("State", 0, 1), Status::Ok);
    ASSERT_EQ(PICRTV("Time", ""), Status::Ok);
    ASSERT_EQ(PICRFV("Next", "", "Sum", 1, {"State", "Noise", "Time"}), Status::Ok);
    ASSERT_EQ(PIASPR("Noise", true), Status::Ok);
    ASSERT_EQ(PIASSU("State", 1, "Next"), Status::Ok);
    ASSERT_EQ(PIASTV("", ProcessTime::DiscreteStart, 1), Status::Ok);
    ASSERT_EQ(PIASTV("Time", ProcessTime::DiscreteDuration, 10), Status::Ok);
    ASSERT_EQ(PIASTV("Time", ProcessTime::DiscreteStep, 0.5), Status::Ok);
  }
};

TEST_F(DiscreteProcesses, HaveTimesAndRules) {
  read("Next", RunType::ProcessDistribution);
  const ProcessInTime& process = model.process;
  EXPECT_TRUE(process.discrete);
  EXPECT_EQ(model.analysedVariable, index("Next"));
  EXPECT_EQ(process.time, index("Time"));
  EXPECT_EQ(variable("PrbStartTime").inputs[0].value, 1);
  EXPECT_EQ(process.steps, 20);
  EXPECT_THAT(process.resampled, ElementsAre(index("Noise")));
  ASSERT_EQ(process.recursions.size(), 1u);
  EXPECT_EQ(process.recursions[0].to, (ModelCoordinate{index("State"), 0}));
  EXPECT_EQ(process.recursions[0].from, (ModelCoordinate{index("Next"), 0}));
}

TEST_F(DiscreteProcesses, RefuseContradictions) {
  ASSERT_EQ(PIASPR("State", true), Status::Ok);
  EXPECT_EQ(tryToRead("Next", RunType::ProcessDistribution), Status::Failed);
  EXPECT_TRUE(wasTold("Variable State cannot be both resampled and have recursion rules."));
  ASSERT_EQ(PIASPR("State", false), Status::Ok);
  ASSERT_EQ(PIASCO({"State", "Noise"}, CorrelationOf::Values, 0.5), Status::Ok);
  EXPECT_EQ(tryToRead("Next", RunType::ProcessDistribution), Status::Failed);
  EXPECT_TRUE(wasTold("The variables in question are: State")) << shown.text();
  ASSERT_EQ(removeCorrelations({"State"}), Status::Ok);
  ASSERT_EQ(PIASTV("Time", ProcessTime::DiscreteStep, 0), Status::Ok);
  EXPECT_EQ(tryToRead("Next", RunType::ProcessDistribution), Status::Failed);
  EXPECT_TRUE(wasTold("cannot have time steps of 0")) << shown.text();
  ASSERT_EQ(PIASTV("Time", ProcessTime::DiscreteStep, {}), Status::Ok);
  EXPECT_EQ(tryToRead("Next", RunType::ProcessDistribution), Status::Failed);
  EXPECT_TRUE(wasTold("Time step is required for variable Time.")) << shown.text();
}

class ContinuousProcesses : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("Load", 0, 1), Status::Ok);
    ASSERT_EQ(normal("LoadRate", 0, 2), Status::Ok);
    ASSERT_EQ(normal("Strength", 5, 1), Status::Ok);
    ASSERT_EQ(PICRFV("Margin", "", "Difference", 1, {"Strength", "Load"}), Status::Ok);
    ASSERT_EQ(PICRSE("Failure", "", "Margin", "<", 0), Status::Ok);
    ASSERT_EQ(PIASTV("", ProcessTime::ContinuousStart, 0), Status::Ok);
    ASSERT_EQ(PIASTV("", ProcessTime::ContinuousDuration, 100), Status::Ok);
  }
  const ModelVariable& at(int index) const {
    return model.variables.at(static_cast<std::size_t>(index));
  }
  const Subproblem& outer() const {
    return model.subproblems.at(static_cast<std::size_t>(model.globalEvent));
  }
};

TEST_F(ContinuousProcesses, GiveEventsTheirRatesOfChange) {
  EXPECT_EQ(tryToRead("Failure", RunType::ProcessProbability), Status::Failed);
  EXPECT_TRUE(wasTold("No time derivative variables assigned to this process"));

  ASSERT_EQ(PIASTD("Load", "LoadRate"), Status::Ok);
  read("Failure", RunType::ProcessProbability);
  ASSERT_TRUE(model.nested());
  EXPECT_EQ(names(outer().order), "Strength PrbStdNrm PrbCroRelInd PrbWenChen");
  EXPECT_EQ(names(system().order), "Load LoadRate PrbDuration Margin  ");
  EXPECT_TRUE(model.process.stationary);
  EXPECT_EQ(model.process.duration, index("PrbDuration"));

  // dMargin/dt = dMargin/dLoad LoadRate
  const ModelVariable& both = at(variable("Margin").derivative);
  EXPECT_EQ(both.derivativeOf, index("Margin"));
  ASSERT_EQ(both.inputs.size(), 1u);
  const ModelVariable& value = at(both.inputs[0].source->variable);
  const auto& derivative = std::get<ModelVariable::TimeDerivative>(value.kind);
  EXPECT_EQ(names(derivative.sequence), "Margin");
  EXPECT_EQ(derivative.terms, 1);
  EXPECT_EQ(value.inputs.back().source, (ModelCoordinate{index("LoadRate"), 0}));
}

TEST_F(ContinuousProcesses, DependOnTheTimeItself) {
  ASSERT_EQ(PIASTD("Load", "LoadRate"), Status::Ok);
  ASSERT_EQ(PICRTV("Time", ""), Status::Ok);
  ASSERT_EQ(PICHFV("Margin", "", "Sum", 1, {"Strength", "Load", "Time"}), Status::Ok);
  ASSERT_EQ(PIASTV("Time", ProcessTime::ContinuousDuration, "Strength"), Status::Ok);
  read("Failure", RunType::ProcessProbability);
  const ModelVariable& both = at(variable("Margin").derivative);
  ASSERT_EQ(both.inputs.size(), 2u);
  EXPECT_EQ(names(at(both.inputs[1].source->variable).sources), "Load Time Margin ");
  // The random duration reaches the system from the outer loop.
  const ModelVariable& reliability = variable("PrbCroRelInd");
  const auto& users = std::get<ModelVariable::EventProbability>(reliability.kind).users;
  EXPECT_EQ(reliability.inputs.at(0).source, (ModelCoordinate{index("Strength"), 0}));
  EXPECT_THAT(users.at(0), testing::Contains(InputPlace{index("PrbDuration"), 0}));

  // Without any variable that stays as it is, one loop is enough.
  ASSERT_EQ(PIASTD("Strength", "LoadRate"), Status::Ok);
  read("Failure", RunType::CrossingRate);
  EXPECT_FALSE(model.nested());
}

TEST_F(ContinuousProcesses, MustNotPassThroughOtherRandomVariables) {
  ASSERT_EQ(PIASTD("Load", "LoadRate"), Status::Ok);
  ASSERT_EQ(PICHDV("Strength", "", "Normal", "Mean-StD", {"Load", 1}), Status::Ok);
  EXPECT_EQ(tryToRead("Failure", RunType::ProcessProbability), Status::Failed);
  EXPECT_TRUE(wasTold("FATAL ERROR: Variable Strength is a link between two variables"))
      << shown.text();
}

}  // namespace
}  // namespace korvelt

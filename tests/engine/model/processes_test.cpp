#include "engine/model/model_fixture.h"

namespace korvelt {
namespace {

using testing::ElementsAre;

class DiscreteProcesses : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("Noise", 0, 1), 0);
    ASSERT_EQ(normal("State", 0, 1), 0);
    ASSERT_EQ(PICRTV("Time", ""), 0);
    ASSERT_EQ(PICRFV("Next", "", "Sum", 1, {"State", "Noise", "Time"}), 0);
    ASSERT_EQ(PIASPR("Noise", true), 0);
    ASSERT_EQ(PIASSU("State", 1, "Next"), 0);
    ASSERT_EQ(PIASTV("", ProcessTime::DiscreteStart, 1), 0);
    ASSERT_EQ(PIASTV("Time", ProcessTime::DiscreteDuration, 10), 0);
    ASSERT_EQ(PIASTV("Time", ProcessTime::DiscreteStep, 0.5), 0);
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
  ASSERT_EQ(PIASPR("State", true), 0);
  EXPECT_EQ(tryToRead("Next", RunType::ProcessDistribution), Status::Failed);
  EXPECT_TRUE(wasTold("Variable State cannot be both resampled and have recursion rules."));
  ASSERT_EQ(PIASPR("State", false), 0);
  ASSERT_EQ(PIASCO({"State", "Noise"}, CorrelationOf::Values, 0.5), 0);
  EXPECT_EQ(tryToRead("Next", RunType::ProcessDistribution), Status::Failed);
  EXPECT_TRUE(wasTold("The variables in question are: State")) << shown.text();
  ASSERT_EQ(removeCorrelations({"State"}), 0);
  ASSERT_EQ(PIASTV("Time", ProcessTime::DiscreteStep, 0), 0);
  EXPECT_EQ(tryToRead("Next", RunType::ProcessDistribution), Status::Failed);
  EXPECT_TRUE(wasTold("cannot have time steps of 0")) << shown.text();
  ASSERT_EQ(PIASTV("Time", ProcessTime::DiscreteStep, {}), 0);
  EXPECT_EQ(tryToRead("Next", RunType::ProcessDistribution), Status::Failed);
  EXPECT_TRUE(wasTold("Time step is required for variable Time.")) << shown.text();
}

}  // namespace
}  // namespace korvelt

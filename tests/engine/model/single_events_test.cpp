#include "engine/model/model_fixture.h"

namespace korvelt {
namespace {

class SingleEvents : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("R", 200, 20), Status::Ok);
    ASSERT_EQ(normal("S", 120, 25), Status::Ok);
    ASSERT_EQ(PICRFV("M", "", "Difference", 1, {"R", "S"}), Status::Ok);
    ASSERT_EQ(PICRSE("Failure", "", "M", "<", 0), Status::Ok);
  }
};

TEST_F(SingleEvents, FunctionOfRandomVariables) {
  read("Failure");
  EXPECT_EQ(names(system().order), "R S M");
  EXPECT_EQ(system().vSize, 2);
  EXPECT_EQ(system().zSize, 3);
  EXPECT_EQ(variable("S").v, 1);
  EXPECT_EQ(variable("M").z, 2);
  EXPECT_EQ(variable("M").v, -1);
  EXPECT_EQ(names(variable("M").sources), "R S M");
  EXPECT_EQ(names(variable("R").dependants), "R M");
  EXPECT_EQ(variable("R").inputs[1].value, 20);
  EXPECT_EQ(variable("M").inputs[1].source, (ModelCoordinate{index("S"), 0}));

  ASSERT_EQ(system().events.size(), 1u);
  EXPECT_EQ(system().events[0].left, (ModelCoordinate{index("M"), 0}));
  EXPECT_EQ(system().events[0].relation, EventRelation::Less);
  EXPECT_EQ(model.compounds.at(0).name, "Failure");
  ASSERT_EQ(model.analysed.sets.size(), 1u);
  EXPECT_EQ(names(model.analysed.sets[0].variables), "R S M");
}

TEST_F(SingleEvents, VariablesThatGiveParametersComeFirst) {
  ASSERT_EQ(normal("Mean", 10, 1.5), Status::Ok);
  ASSERT_EQ(PICRCV("Deviation", "", 2), Status::Ok);
  ASSERT_EQ(normal("X", "Mean", "Deviation"), Status::Ok);
  ASSERT_EQ(PICRSE("Low", "", "X", "<", 5), Status::Ok);
  read("Low");
  EXPECT_EQ(names(system().order), "Mean Deviation X");
  EXPECT_EQ(variable("X").v, 1);  // behind the mean
}

TEST_F(SingleEvents, WhatCannotBeAnalysedIsNamed) {
  ASSERT_EQ(PICRSE("Between", "", "R", "<", "S"), Status::Ok);
  ASSERT_EQ(PICRSE("Number", "", 3, "<", 5), Status::Ok);
  ASSERT_EQ(PICRSE("AtMost", "", "R", "<=", 5), Status::Ok);
  for (const auto& [event, told] :
       {std::pair{"Between",
                  "Single event: Between. The right hand side of an event must be "
                  "numerical"},
        std::pair{"Number", "Single event: Number is not defined because the left hand side"},
        std::pair{"AtMost", "Single event: AtMost has illegal (in)equality: <="}}) {
    EXPECT_EQ(tryToRead(event), Status::Failed);
    EXPECT_TRUE(wasTold(told)) << shown.text();
  }
  put(record("S"), variableRecord.dimension, 2147483647);  // a damaged model
  EXPECT_EQ(tryToRead("Failure"), Status::Failed);
  EXPECT_TRUE(wasTold("The definition of variable S is damaged")) << shown.text();
  ASSERT_EQ(PIDEOB(ModelObject::Variable, {"R"}), std::vector<std::string>{});
  EXPECT_EQ(tryToRead("Failure"), Status::Failed);
  EXPECT_TRUE(wasTold("The Additive-Arg in M is undefined")) << shown.text();
}

}  // namespace
}  // namespace korvelt

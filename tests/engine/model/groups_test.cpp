#include "engine/model/model_fixture.h"

namespace korvelt {
namespace {

using testing::ElementsAre;

using CorrelatedVariables = ModelTest;

TEST_F(CorrelatedVariables, StandInFrontAndShareAPlace) {
  ASSERT_EQ(normal("A", 1, 1), Status::Ok);
  ASSERT_EQ(normal("B", 2, 1), Status::Ok);
  ASSERT_EQ(normal("C", 3, 1), Status::Ok);
  ASSERT_EQ(normal("D", "B", 1), Status::Ok);
  ASSERT_EQ(normal("Unused", 5, 1), Status::Ok);
  ASSERT_EQ(PICRCV("Rho", "", 0.25), Status::Ok);
  ASSERT_EQ(PICRFV("F", "", "Sum", 1, {"A", "B", "C", "D"}), Status::Ok);
  ASSERT_EQ(PICRSE("E", "", "F", "<", 0), Status::Ok);
  ASSERT_EQ(PIASCO({"B", "C"}, CorrelationOf::Values, 0.5), Status::Ok);
  ASSERT_EQ(PIASCO({"C", "D"}, CorrelationOf::Fractiles, "Rho"), Status::Ok);
  ASSERT_EQ(PIASCO({"B", "Unused"}, CorrelationOf::Values, 0.5), Status::Ok);
  // D depends on B and is correlated with it, which cannot be ordered.
  EXPECT_EQ(tryToRead("E"), Status::Failed);
  EXPECT_TRUE(wasTold("depend on each other")) << shown.text();

  ASSERT_EQ(PICHDV("D", "", "Normal", "Mean-StD", {"A", 1}), Status::Ok);
  read("E");
  // The members stand first, each where an other one has stood; the group stands last.
  std::vector<int> all(model.variables.size());
  std::iota(all.begin(), all.end(), 0);
  EXPECT_EQ(names(all), "B C D A F Rho ");
  const int group = variable("C").group;
  ASSERT_EQ(group, 6);
  EXPECT_EQ(names(system().order), "A Rho  F");
  EXPECT_EQ(variable("A").v, 0);
  EXPECT_EQ(variable("C").v, 2);  // the second coordinate of the group
  EXPECT_EQ(variable("C").z, 3);
  EXPECT_EQ(variable("F").inputs[2].source, (ModelCoordinate{group, 1}));

  const ModelVariable& together = model.variables[6];
  EXPECT_THAT(std::get<ModelVariable::Group>(together.kind).ofFractiles, ElementsAre(0, 1, 1));
  EXPECT_EQ(together.inputs[0].value, 0.5);
  EXPECT_EQ(together.inputs[1].value, 0);
  EXPECT_EQ(together.inputs[2].source, (ModelCoordinate{index("Rho"), 0}));
  EXPECT_EQ(names(together.sources), "A Rho ");
}

class GeneratedDistributions : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("X", 1, 1), Status::Ok);
    ASSERT_EQ(normal("Y", 2, "Spread"), Status::Failed);
    ASSERT_EQ(PICRCV("Spread", "", 3), Status::Ok);
    ASSERT_EQ(normal("Y", 2, "Spread"), Status::Ok);
    ASSERT_EQ(normal("Given", 4, 1), Status::Ok);
    ASSERT_EQ(PICRFV("Twice", "", "Sum", 1, {"Spread", "Spread"}), Status::Ok);
    ASSERT_EQ(PICRFV("Def", "", "Sum", 1, {"X", "Y", "Given", "Twice"}), Status::Ok);
    ASSERT_EQ(PICRGV("G", "", "Def"), Status::Ok);
    ASSERT_EQ(PIASCN("G", {"Given"}), Status::Ok);
    ASSERT_EQ(PICRSE("E", "", "G", "<", 0), Status::Ok);
    shown.clear();
  }
};

TEST_F(GeneratedDistributions, HaveASubproblemOfTheirOwn) {
  ASSERT_EQ(PIASSC("X", 2, true), Status::Ok);
  read("E");
  EXPECT_EQ(names(system().order), "Given Spread Twice G");
  const auto& generated = std::get<ModelVariable::Generated>(variable("G").kind);
  const Subproblem& inner = model.subproblems.at(static_cast<std::size_t>(generated.subproblem));
  EXPECT_EQ(names(inner.order), "X Y Def PrbGenDis");
  EXPECT_EQ(inner.vSize, 2);
  EXPECT_EQ(inner.events.at(0).left.variable, index("PrbGenDis"));
  EXPECT_EQ(system().vSize, 2);

  // Its inputs: what comes from outside, then the numbers inside.
  const std::vector<ModelInput>& inputs = variable("G").inputs;
  ASSERT_EQ(inputs.size(), 6u);
  EXPECT_EQ(inputs[0].source, (ModelCoordinate{index("Given"), 0}));
  EXPECT_EQ(inputs[2].source, (ModelCoordinate{index("Spread"), 0}));
  EXPECT_THAT(generated.users[2], ElementsAre(InputPlace{index("Y"), 1}));
  EXPECT_EQ(inputs[4].value, 1);
  EXPECT_TRUE(inputs[4].sensitive);
  EXPECT_THAT(generated.users[4], ElementsAre(InputPlace{index("X"), 1}));
}

TEST_F(GeneratedDistributions, RefuseWhatTheyCannotHold) {
  ASSERT_EQ(PICRGV("Other", "", "X"), Status::Ok);
  ASSERT_EQ(PICHFV("Def", "", "Sum", 1, {"X", "Other"}), Status::Ok);
  EXPECT_EQ(tryToRead("E"), Status::Failed);
  EXPECT_TRUE(wasTold("Generated Distribution G: Variable Other. Variables of type GENERATED"))
      << shown.text();
}

class NestedAnalyses : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("M", 3, 0.5), Status::Ok);
    ASSERT_EQ(normal("T", "M", 1), Status::Ok);
    ASSERT_EQ(PICRSE("Inner", "", "T", "<", 0), Status::Ok);
    ASSERT_EQ(PICRPV("P", "", "Inner", ProbabilityAs::Probability), Status::Ok);
    ASSERT_EQ(PICRSE("Outer", "", "P", ">", 0.01), Status::Ok);
  }
};

TEST_F(NestedAnalyses, AnalyseASystemInsideAnEvent) {
  ASSERT_EQ(PIASCN("P", {"M"}), Status::Ok);
  read("Outer");
  ASSERT_TRUE(model.nested());
  const Subproblem& outer = model.subproblems.at(static_cast<std::size_t>(model.globalEvent));
  EXPECT_EQ(names(outer.order), "M P");
  EXPECT_EQ(outer.events.at(0).left.variable, index("P"));
  EXPECT_EQ(names(system().order), "T");
  EXPECT_EQ(model.compounds.at(0).name, "Inner");
  EXPECT_EQ(variable("P").inputs.at(0).source, (ModelCoordinate{index("M"), 0}));
  const auto& probability = std::get<ModelVariable::EventProbability>(variable("P").kind);
  EXPECT_THAT(probability.users.at(0), ElementsAre(InputPlace{index("T"), 0}));
}

TEST_F(NestedAnalyses, WhatIsIntegratedInsideGoesThere) {
  ASSERT_EQ(PIASCN("P", {"M"}), Status::Ok);
  ASSERT_EQ(PIASIL("M", true), Status::Ok);
  change = [](AnalysisOptions& options) { options.method = AnalysisMethod::MonteCarlo; };
  EXPECT_EQ(tryToRead("Outer"), Status::Failed);
  EXPECT_TRUE(wasTold("The top component has however no random variables.")) << shown.text();
}

TEST_F(NestedAnalyses, ProbabilitiesAreNotAllowedEverywhere) {
  ASSERT_EQ(PICRCE(EventType::Union, "Both", "", {"Inner", "Outer"}), Status::Ok);
  EXPECT_EQ(tryToRead("Both"), Status::Failed);
  EXPECT_TRUE(wasTold("Variable P is of type PROBABILITY.")) << shown.text();
}

}  // namespace
}  // namespace korvelt

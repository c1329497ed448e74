// What an engineer assigns to variables and events on top of their definitions.
#include "engine/basis/analysis_settings.h"
#include "engine/basis/number_texts.h"
#include "engine/model/model_fixture.h"

namespace korvelt {
namespace {

using testing::ElementsAre;

class Assignments : public ModelTest {
 protected:
  void SetUp() override {
    ModelTest::SetUp();
    ASSERT_EQ(normal("X", 1, 2), Status::Ok);
    ASSERT_EQ(normal("Y", 3, 4), Status::Ok);
    ASSERT_EQ(PICRCV("C", "", 5), Status::Ok);
    ASSERT_EQ(PICRFV("F", "", "Sum", 1, {"X", "Y", "C"}), Status::Ok);
    ASSERT_EQ(PICRSE("E", "", "F", "<", 0), Status::Ok);
  }

  // "X-2 C-1", with the increments that are given.
  std::string sensitivities() const {
    std::string text;
    for (const auto& [place, increment] : model.sensitivities) {
      text += (text.empty() ? "" : " ") +
              model.variables.at(static_cast<std::size_t>(place.variable)).name + "-" +
              std::to_string(place.input + 1) + (increment ? "+" + RPFMRL(*increment) : "");
    }
    return text;
  }
};

TEST_F(Assignments, Sensitivities) {
  ASSERT_EQ(PIASSC("X", 2, true), Status::Ok);
  ASSERT_EQ(PIASSC("C", 1, true), Status::Ok);
  ASSERT_EQ(PIASSC("F", 1, true), Status::Ok);  // X gives it
  ASSERT_EQ(PIASPI("X", 2, 0.5), Status::Ok);
  ASSERT_EQ(PIASPI("C", 1, 0.0), Status::Ok);
  read("E");
  EXPECT_EQ(sensitivities(), "X-2+0.5 C-1");
  EXPECT_TRUE(wasTold("because it is a random variable"));
  EXPECT_TRUE(wasTold("skipped for variable C since increment is zero.")) << shown.text();
  set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::All);
  read("E");
  EXPECT_EQ(sensitivities(), "X-1 X-2+0.5 Y-1 Y-2 C-1");
  ASSERT_EQ(PIASCO({"X", "Y"}, CorrelationOf::Values, 0.5), Status::Ok);
  read("E");  // behind the others stands the group
  EXPECT_EQ(sensitivities(), "C-1 X-1 X-2+0.5 Y-1 Y-2");
  set(analysisSettings.sensitiveTo, AnalysisOptions::Inputs::None);
  read("E");
  EXPECT_EQ(sensitivities(), "");
}

TEST_F(Assignments, ParameterStudies) {
  const std::vector<double> three{1, 2, 3}, two{4, 5};
  ASSERT_EQ(PIASPS(WhichStudy::First, "X", 1, three), Status::Ok);
  ASSERT_EQ(PIASPS(WhichStudy::Second, "C", 1, two), Status::Ok);
  read("E");
  ASSERT_EQ(model.studies.size(), 1u);
  EXPECT_EQ(model.studies[0].place, (InputPlace{index("X"), 0}));
  EXPECT_EQ(model.studies[0].description, "Mean of X");
  set(analysisSettings.studies, 2);
  read("E");
  ASSERT_EQ(model.studies.size(), 2u);
  EXPECT_EQ(model.studies[1].values, two);

  // One that cannot be is left out.
  ASSERT_EQ(normal("Elsewhere", 0, 1), Status::Ok);
  ASSERT_EQ(PIASPS(WhichStudy::First, "Elsewhere", 1, three), Status::Ok);
  read("E");
  ASSERT_EQ(model.studies.size(), 1u);
  EXPECT_EQ(model.studies[0].description, "C");
  EXPECT_TRUE(wasTold("Elsewhere does not enter the current calculation")) << shown.text();
  ASSERT_EQ(PIASPS(WhichStudy::First, "F", 1, three), Status::Ok);
  read("E");
  EXPECT_TRUE(wasTold("of F does not have a numerical value.")) << shown.text();
}

TEST_F(Assignments, ImportanceGroupsHoldWhatActsTogether) {
  ASSERT_EQ(normal("M", 0, 1), Status::Ok);
  ASSERT_EQ(normal("S", 1, 0.1), Status::Ok);
  ASSERT_EQ(PICHDV("Y", "", "Normal", "Mean-StD", {"M", "S"}), Status::Ok);
  read("E");
  EXPECT_EQ(names(system().order), "X C M S Y F");
  EXPECT_THAT(model.importanceGroups, ElementsAre(0, 1, 1, 0));
  ASSERT_EQ(PIASCO({"X", "Y"}, CorrelationOf::Values, 0.5), Status::Ok);
  read("E");
  EXPECT_THAT(model.importanceGroups, ElementsAre(1, 1, 2, 2));
}

TEST_F(Assignments, StartsAndLimitsOfSearches) {
  ASSERT_EQ(PIASSP("E", {{record("Y"), InputValue::whole, 7.0}, {record("X"), -1, 6.0}}),
            Status::Ok);
  ASSERT_EQ(PIASVS("Y", {8.0}), Status::Ok);
  ASSERT_EQ(PIASOB("X", {.normal = true, .lower = -3.0, .upper = {}}), Status::Ok);
  read("E");
  const std::vector<GivenValue>& start = system().events[0].start;
  ASSERT_EQ(start.size(), 2u);
  EXPECT_EQ(start[0].at, (ModelCoordinate{index("X"), 0}));
  EXPECT_EQ(start[1].z, 7);
  EXPECT_EQ(variable("Y").start.at(0).z, 8);
  EXPECT_EQ(variable("X").limits.lower, -3);
  ASSERT_EQ(PIASCO({"X", "Y"}, CorrelationOf::Values, 0.5), Status::Ok);
  read("E");
  EXPECT_EQ(system().events[0].start[1].at, (ModelCoordinate{variable("Y").group, 1}));
  ASSERT_EQ(PIASSP("E", {}), Status::Ok);
  read("E");
  ASSERT_EQ(system().events[0].start.size(), 1u);
  EXPECT_EQ(system().events[0].start[0].z, 8);
}

TEST_F(Assignments, LimitsOfACopyCountForItsOriginal) {
  ASSERT_EQ(PICRFV("Copy", "", "Identity", 1, {"X"}), Status::Ok);
  ASSERT_EQ(PICRFV("Again", "", "Identity", 1, {"Copy"}), Status::Ok);
  ASSERT_EQ(PICRSE("Copied", "", "Again", "<", 1), Status::Ok);
  ASSERT_EQ(PIASOB("Again", {.normal = false, .lower = 0.5, .upper = 9}), Status::Ok);
  ASSERT_EQ(PIASOB("X", {.normal = false, .lower = 0.1, .upper = 8}), Status::Ok);
  read("Copied");
  EXPECT_EQ(variable("X").limits.lower, 0.5);
  EXPECT_EQ(variable("X").limits.upper, 8);
}

TEST_F(Assignments, SimulationDensitiesAndStrata) {
  change = [](AnalysisOptions& options) {
    options.method = AnalysisMethod::MonteCarlo;
    options.adjustedMonteCarlo = true;
  };
  ASSERT_EQ(normal("Shifted", 4, 2), Status::Ok);
  ASSERT_EQ(PIASSD("X", "Shifted"), Status::Ok);
  AssignedStrata strata;
  strata.kind = AssignedStrata::Kind::Fractiles;
  strata.weighted = true;
  strata.fractiles = {{-1, 0, 1}, {5, 1, 3}};
  ASSERT_EQ(setPISTRA("Y", strata), Status::Ok);
  read("E");
  EXPECT_THAT(variable("X").sampled.value().input, ElementsAre(4, 2));
  EXPECT_THAT(variable("Y").strata.value().weights, ElementsAre(0, 0.25, 0.75));

  strata.fractiles.weights = {1, 0, 0};
  ASSERT_EQ(setPISTRA("Y", strata), Status::Ok);
  EXPECT_EQ(tryToRead("E"), Status::Failed);
  ASSERT_EQ(PICHDV("Shifted", "", "Normal", "Mean-StD", {"Y", 2}), Status::Ok);
  EXPECT_EQ(tryToRead("E"), Status::Failed);
  EXPECT_TRUE(wasTold("must have number valued parameters only")) << shown.text();
}

TEST_F(Assignments, DeterministicPoints) {
  ASSERT_EQ(setPIDTVT("F", {.kind = "Mean Based",
                            .entries = {{record("X"), true, 90}, {record("C"), false, 6}}}),
            Status::Ok);
  ASSERT_EQ(PIASPS(WhichStudy::First, "X", 1, {1, 2}), Status::Ok);
  read("F", RunType::Deterministic);
  EXPECT_EQ(model.analysedVariable, index("F"));
  EXPECT_EQ(model.point.kind, DeterministicPoint::Kind::MeanBased);
  ASSERT_EQ(model.point.entries.size(), 1u);
  EXPECT_EQ(model.point.entries[0].variable, index("X"));
  EXPECT_EQ(variable("C").inputs[0].value, 6);
  EXPECT_THAT(model.point.reported,
              ElementsAre(ModelCoordinate{index("F"), 0}, ModelCoordinate{index("X"), 0}));
  read("E", RunType::Deterministic);
  EXPECT_EQ(model.point.kind, DeterministicPoint::Kind::Origin);
}

}  // namespace
}  // namespace korvelt

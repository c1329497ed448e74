#include "base/numbers.h"
#include "engine/basis/analysis_settings.h"
#include "engine/objects/objects_fixture.h"

namespace korvelt {
namespace {

class AssignmentTest : public ObjectTest {
 protected:
  void SetUp() override {
    ObjectTest::SetUp();
    ASSERT_EQ(normal("X", 10, 2), Status::Ok);
    ASSERT_EQ(normal("Y", 10, 2), Status::Ok);
    ASSERT_EQ(PICRDV("M", "", "Multi-Normal", "Cor-StD-Mean", {0.5, 1, 1, 0, 0}, 2), Status::Ok);
    ASSERT_EQ(PICRTV("T", ""), Status::Ok);
  }
};

TEST_F(AssignmentTest, TimesOfAVariableComeBeforeThoseOfAll) {
  const auto before = counts();
  std::optional<InputValue> time;
  ASSERT_EQ(PIASTV("", ProcessTime::ContinuousDuration, 20), Status::Ok);
  EXPECT_TRUE(wasTold("Assigned 20.0 as global duration."));
  ASSERT_EQ(PIGETV("T", ProcessTime::ContinuousDuration, time), Status::Ok);
  EXPECT_EQ(time, InputValue(20));
  ASSERT_EQ(PIASTV("T", ProcessTime::ContinuousDuration, InputValue("X")), Status::Ok);
  ASSERT_EQ(PIGETV("T", ProcessTime::ContinuousDuration, time), Status::Ok);
  EXPECT_EQ(time, InputValue("X"));
  ASSERT_EQ(PIASTV("T", ProcessTime::ContinuousDuration, {}), Status::Ok);
  ASSERT_EQ(PIASTV("", ProcessTime::ContinuousDuration, {}), Status::Ok);
  ASSERT_EQ(PIGETV("T", ProcessTime::ContinuousDuration, time), Status::Ok);
  EXPECT_EQ(time, std::nullopt);
  EXPECT_EQ(counts(), before);

  EXPECT_EQ(PIASTV("X", ProcessTime::ContinuousStart, 1), Status::Failed);
  EXPECT_EQ(labels("X"), "10.0 2.0 ");
}

TEST_F(AssignmentTest, StepUpdatesBelongToCoordinates) {
  ASSERT_EQ(PIASSU("M", 2, InputValue("M", 1)), Status::Ok);
  ASSERT_EQ(PIASSU("X", 1, InputValue("Y")), Status::Ok);
  EXPECT_EQ(PIGESU(record("M"), 2), InputValue("M", 1));
  EXPECT_EQ(PIGESU(record("M"), 1), std::nullopt);
  EXPECT_EQ(PIGESU(record("X"), InputValue::whole), InputValue("Y"));
  EXPECT_EQ(PIASSU("M", 3, InputValue("Y")), Status::Failed);
  ASSERT_EQ(PIASSU("M", 2, {}), Status::Ok);
  EXPECT_EQ(PIGESU(record("M"), 2), std::nullopt);
}

TEST_F(AssignmentTest, AStudyIsReplacedWhole) {
  ASSERT_EQ(PIASPS(WhichStudy::Second, "X", 2, {1, 2, 3, 4, 5}), Status::Ok);
  ASSERT_EQ(PIASPS(WhichStudy::Second, "Y", 1, {7, 8}), Status::Ok);
  const AssignedStudy study = assignedStudy(WhichStudy::Second);
  EXPECT_EQ(study.variable, "Y");
  EXPECT_EQ(study.input, 1);
  EXPECT_EQ(study.values, (std::vector<double>{7, 8}));
  EXPECT_EQ(PIASPS(WhichStudy::Second, "Nobody", 1, {1}), Status::Failed);
  EXPECT_EQ(assignedStudy(WhichStudy::Second).variable, "Y");
}

TEST_F(AssignmentTest, AStudyEndsWhenItsInputBecomesAnother) {
  ASSERT_EQ(PIASPS(WhichStudy::First, "X", 2, {1, 2}), Status::Ok);
  ASSERT_EQ(PICHDV("X", "", "Gumbel", "Mean-StD", {10, 2}), Status::Ok);
  EXPECT_EQ(assignedStudy(WhichStudy::First).variable, "X");
  ASSERT_EQ(PICHDV("X", "", "Gumbel", "Alpha-B", {1, 2}), Status::Ok);
  EXPECT_EQ(assignedStudy(WhichStudy::First).variable, "");
  EXPECT_TRUE(wasTold("The parameter study on X-Stand-Dev has been deleted")) << shown.text();
}

TEST_F(AssignmentTest, OfTwoStudiesOneGoesOnAsTheFirst) {
  ASSERT_EQ(PICRCV("C", "", 1), Status::Ok);
  ASSERT_EQ(PIASPS(WhichStudy::First, "C", 1, {1, 2}), Status::Ok);
  ASSERT_EQ(PIASPS(WhichStudy::Second, "X", 2, {3, 4}), Status::Ok);
  set(analysisSettings.studies, 2);
  EXPECT_TRUE(PIDEOB(ModelObject::Variable, {"C"}).empty());
  EXPECT_EQ(assignedStudy(WhichStudy::First).variable, "X");
  EXPECT_EQ(activeStudies().size(), 1);
}

TEST_F(AssignmentTest, BoundsOfBothSpacesAreKept) {
  ASSERT_EQ(PIASOB("X", {.normal = false, .lower = 1, .upper = 2}), Status::Ok);
  ASSERT_EQ(PIASOB("X", {.normal = true, .lower = -3, .upper = {}}), Status::Ok);
  SearchBounds bounds = PIGEOB(record("X"));
  EXPECT_TRUE(bounds.normal);
  EXPECT_EQ(bounds.lower, -3);
  EXPECT_EQ(bounds.upper, std::nullopt);
}

TEST_F(AssignmentTest, StrataRise) {
  EXPECT_EQ(PISTRA(record("X")).kind, AssignedStrata::Kind::None);
  AssignedStrata strata{.kind = AssignedStrata::Kind::Fractiles,
                        .weighted = true,
                        .probabilities = {{0.2, 0.5, 0.9}, {1, 2, 3}},
                        .fractiles = {{0.1, 0.5}, {1, 2}}};
  ASSERT_EQ(setPISTRA("X", strata), Status::Ok);
  const AssignedStrata read = PISTRA(record("X"));
  EXPECT_EQ(read.kind, strata.kind);
  EXPECT_TRUE(read.weighted);
  EXPECT_EQ(read.probabilities.weights, strata.probabilities.weights);
  EXPECT_EQ(read.fractiles.bounds, strata.fractiles.bounds);
  strata.fractiles.bounds = {0.1, 0.1};
  EXPECT_EQ(setPISTRA("X", strata), Status::Failed);
  EXPECT_TRUE(wasTold("practiles are not entered in strictly increasing order"));
}

TEST_F(AssignmentTest, ConditioningVariablesAreListedOnce) {
  ASSERT_EQ(PICRGV("G", "", "X"), Status::Ok);
  EXPECT_EQ(PIASCN("G", {"X", "Y", "x", "Nobody"}), Status::Failed);
  std::vector<std::string> names;
  ASSERT_EQ(PIGECV("G", names), Status::Ok);
  EXPECT_EQ(names, (std::vector<std::string>{"X", "Y"}));
  EXPECT_EQ(PIASCN("X", {"Y"}), Status::Error);
}

// ---- Points

TEST_F(AssignmentTest, AnEventStartsInAllVariablesItDependsOn) {
  ASSERT_EQ(PICRFV("F", "", "Sum", 1, {"X", InputValue("M", 2)}), Status::Ok);
  ASSERT_EQ(PICRSE("E", "", "F", "<", 0), Status::Ok);
  EventStart start;
  ASSERT_EQ(PIFLSP("E", start), Status::Ok);
  ASSERT_EQ(start.size(), 3u);
  EXPECT_EQ(start[0].coordinate, InputValue::whole);
  EXPECT_EQ(start[2].coordinate, 2);
  start[0].value = 7;
  start[2].value = 9;
  ASSERT_EQ(PIASSP("E", start), Status::Ok);
  // Entries find their variables again, whatever the order.
  ASSERT_EQ(PICHFV("F", "", "Sum", 1, {InputValue("M", 2), "Y", "X"}), Status::Ok);
  std::vector<std::string> found;
  for (const EventStartEntry& each : PIGESP(event("E")))
    found.push_back(PDGENA(each.variable) + (each.value ? " " + asText(*each.value) : ""));
  EXPECT_EQ(found, (std::vector<std::string>{"M", "M 9.0", "Y", "X 7.0"}));
  EXPECT_EQ(PIASVS("M", {1.0}), Status::Failed);
  ASSERT_EQ(PIASVS("M", {1.0, {}}), Status::Ok);
  EXPECT_EQ(PIGEVS(record("M")), (VariableStart{1.0, {}}));
}

TEST_F(AssignmentTest, EntriesOfAPointAreNumbersOrFractiles) {
  const struct {
    std::string variable, text;
    Status status;
    std::string shown;  // the entry, or a part of the message
  } cases[] = {
      {"X", " 12.5", Status::Ok, "12.5"},
      {"X", "frac 5", Status::Ok, "Frac5.0"},
      {"X", "FRAC 100", Status::Failed, "must be 0 < % < 100"},
      {"X", " ", Status::Failed, "is empty"},
      {"X", "many", Status::Failed, "has no legal value"},
      {"M", "1", Status::Failed, "is neither fixed nor a one-dimensional distribution"},
      {"Nobody", "1", Status::Failed, "There is no variable named: Nobody"},
  };
  for (const auto& [variable, text, status, expected] : cases) {
    VariablePoint::Entry entry;
    EXPECT_EQ(readEntry(variable, text, entry), status) << text;
    if (status == Status::Ok) {
      EXPECT_EQ(textOf(entry), expected);
    } else
      EXPECT_TRUE(wasTold(expected)) << expected << shown.text();
  }
}

}  // namespace
}  // namespace korvelt

// Points and limit states of models written by hand.
#include "engine/evaluation/evaluator.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/interrupt.h"
#include "engine/evaluation/analysis.h"
#include "engine/hand_written_model.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

class EvaluatorTest : public testing::Test {
 protected:
  // Analyses what was written.
  Evaluator& start(const AnalysisOptions& options = standardOptions()) {
    analysis_ = std::make_unique<Analysis>(written.finish(), options);
    EXPECT_EQ(analysis_->system().initialise(), Status::Ok) << shown.text();
    return analysis_->system();
  }
  int normal(const std::string& name, double mean, double deviation) {
    return written.distributed(name, family::normal, sequence::meanDeviation, {mean, deviation});
  }

  ShownMessages shown;
  HandWrittenModel written;
  std::unique_ptr<Analysis> analysis_;
};

TEST_F(EvaluatorTest, GoesFromStandardNormalCoordinatesToLimitStates) {
  const int r = normal("R", 200, 20), s = normal("S", 120, 25);
  const int margin = written.computed("G", "Difference", {of(r), of(s)});
  written.event(margin, EventRelation::Less, 0);
  written.event(r, EventRelation::Greater, 210);
  Evaluator& system = start();

  ASSERT_EQ(system.evaluate(std::array{1.0, -2.0}), Status::Ok);
  EXPECT_EQ(system.point().z, (std::vector<double>{220, 70, 150}));
  EXPECT_EQ(system.limitState(0), 150);
  EXPECT_EQ(system.limitState(1), -10);  // it has occurred
  std::array<double, 2> gradient{};
  ASSERT_EQ(system.gradient(0, gradient), Status::Ok);
  EXPECT_EQ(gradient, (std::array{20.0, -25.0}));
  ASSERT_EQ(system.gradient(1, gradient), Status::Ok);
  EXPECT_EQ(gradient, (std::array{-20.0, 0.0}));

  ASSERT_EQ(system.move(1, 0), Status::Ok);
  EXPECT_EQ(system.limitState(0), 100);
  EXPECT_EQ(system.calls(margin).values, 2);
  ASSERT_EQ(system.move(0, 0), Status::Ok);
  EXPECT_EQ(system.limitState(0), 80);
}

TEST_F(EvaluatorTest, CombinesEvents) {
  const int x = normal("X", 0, 1), y = normal("Y", 0, 1);
  written.event(x, EventRelation::Less, 0);
  written.event(y, EventRelation::Less, 0);
  using Type = CompoundEvent::Type;
  const auto compound = [](Type type, std::vector<CompoundEvent::Member> members) {
    CompoundEvent event;
    event.type = type;
    event.members = std::move(members);
    return event;
  };
  written.model.compounds = {compound(Type::Conditioned, {{true, 1}, {true, 2}}),
                             compound(Type::Union, {{false, 0}, {false, 1}}),
                             compound(Type::Intersection, {{false, 0}, {false, 1}})};
  Evaluator& system = start();
  SampledEvents events;
  ASSERT_EQ(SYFCTU(system, std::array{-1.0, 2.0}, SampledEvent::Analysed, true, events),
            Status::Ok);
  EXPECT_EQ(events.analysed, 2);
  EXPECT_EQ(events.intersection, -1);
  EXPECT_EQ(events.condition, 2);
  EXPECT_EQ(events.nearest, 0);
}

// Parameters that other variables give, also of a distribution.
TEST_F(EvaluatorTest, FollowsInputsThatVariablesGive) {
  const int mean = normal("M", 10, 2);
  const int deviation = written.constant("D", 3);
  const int x =
      written.distributed("X", family::normal, sequence::meanDeviation, {of(mean), of(deviation)});
  written.event(x, EventRelation::Less, 0);
  Evaluator& system = start();
  ASSERT_EQ(system.evaluate(std::array{1.0, 2.0}), Status::Ok);
  EXPECT_EQ(system.limitState(0), 18);
  const ModelPoint before = system.point();

  {
    const ShiftedInput wider(system, {deviation, 0}, 4);
    ASSERT_EQ(wider.status(), Status::Ok);
    ASSERT_EQ(system.evaluate(std::array{1.0, 2.0}), Status::Ok);
    EXPECT_EQ(system.limitState(0), 20);
  }
  system.restore(before);
  EXPECT_EQ(system.limitState(0), 18);
  std::array<double, 2> gradient{};
  ASSERT_EQ(system.gradient(0, gradient), Status::Ok);
  EXPECT_EQ(gradient, (std::array{2.0, 3.0}));

  EXPECT_EQ(system.setInput({mean, 1}, -2), Status::Failed);
  EXPECT_EQ(system.input({mean, 1}), 2);
  ASSERT_EQ(system.evaluate(std::array{1.0, 2.0}), Status::Ok);
  EXPECT_EQ(system.limitState(0), 18);
}

TEST_F(EvaluatorTest, PlacesPointsByValues) {
  const int x = normal("X", 10, 2), y = normal("Y", 4, 1);
  written.group({x, y}, {0.6}, false);
  const int w = normal("W", 0, 1);
  written.event(written.computed("S", "Sum", {of(x), of(y), of(w)}), EventRelation::Less, 0);
  Evaluator& system = start();
  const std::vector<GivenValue> given = {{{x, 0}, 12}, {{w, 0}, 3}};
  ASSERT_EQ(system.place(given), Status::Ok);  // Y follows X
  EXPECT_DOUBLE_EQ(system.limitState(0), 12 + 4.6 + 3);
  EXPECT_EQ(system.point().v, (std::vector<double>{1, 0, 3}));

  const std::vector<AnchoredCoordinate> fixed = {{{x, 0}, Anchor::Value, 12}};
  ASSERT_EQ(system.place(fixed, Anchor::Mean), Status::Ok);  // Y stays
  EXPECT_DOUBLE_EQ(system.limitState(0), 12 + 4);
  EXPECT_DOUBLE_EQ(system.point().v[1], -0.6 / 0.8);
  ASSERT_EQ(system.evaluate(std::vector(system.point().v)), Status::Ok);
  EXPECT_DOUBLE_EQ(system.limitState(0), 16);
}

TEST_F(EvaluatorTest, GoesBetweenValuesAndFractiles) {
  const int x = normal("X", 10, 2);
  const int y = written.distributed("Y", family::normal, sequence::meanDeviation, {of(x), 1});
  written.event(y, EventRelation::Less, 0);
  written.model.variables[0].record = 100;
  written.model.variables[1].record = 101;
  start();
  std::array points = {ConvertedCoordinate{.record = 101, .x = 12},
                       ConvertedCoordinate{.record = 100, .x = 11}};
  ASSERT_EQ(DRXFTU(*analysis_, TargetSpace::U, points), Status::Ok);
  EXPECT_EQ(points[0].u, 1);
  EXPECT_EQ(points[1].u, 0.5);
  std::array back = {ConvertedCoordinate{.record = 101, .u = 2}};
  ASSERT_EQ(DRXFTU(*analysis_, TargetSpace::X, back), Status::Ok);
  EXPECT_EQ(back[0].x, 12);
  std::array wrong = {ConvertedCoordinate{.record = 7},
                      ConvertedCoordinate{.record = 100, .coordinate = 2}};
  ASSERT_EQ(DRXFTU(*analysis_, TargetSpace::X, wrong), Status::Failed);
  EXPECT_EQ(wrong[0].fault, ConvertedCoordinate::Fault::NoVariable);
  EXPECT_EQ(wrong[1].fault, ConvertedCoordinate::Fault::NoCoordinate);
}

TEST_F(EvaluatorTest, TellsWhichVariableHasNoValue) {
  const int x = normal("X", 1, 1);
  written.event(written.computed("Root", "Log", {of(x)}), EventRelation::Less, 0);
  Evaluator& system = start();
  EXPECT_EQ(system.evaluate(std::array{-2.0}, Report::Off), Status::Failed);
  EXPECT_EQ(shown.text(), "");
  EXPECT_EQ(system.evaluate(std::array{-2.0}), Status::Failed);
  const std::string text = shown.text();
  EXPECT_NE(text.find("X            Z= -1.0000D+00   U= -2.0000D+00"), std::string::npos) << text;
  EXPECT_NE(text.find("Variable causing error: Root"), std::string::npos) << text;
}

TEST_F(EvaluatorTest, RefusesCorrelationsThatCannotBe) {
  const int x = normal("X", 0, 1), y = normal("Y", 0, 1), z = normal("Z", 0, 1);
  written.event(written.group({x, y, z}, {0.9, 0.9, -0.9}, true), EventRelation::Less, 0);
  Analysis analysis(written.finish(), standardOptions());
  EXPECT_EQ(analysis.system().initialise(), Status::Failed);
  EXPECT_NE(shown.text().find("matrix for variables: X Y Z"), std::string::npos) << shown.text();
}

TEST_F(EvaluatorTest, StopsWhenTheUserWants) {
  written.event(normal("X", 0, 1), EventRelation::Less, 0);
  Evaluator& system = start();
  QuInterruptSet();
  EXPECT_EQ(system.evaluate(std::array{1.0}), Status::Interrupted);
  EXPECT_EQ(system.point().z[0], 0);
  EXPECT_EQ(shown.text(), "");
}

TEST_F(EvaluatorTest, StudiesParameters) {
  const int x = normal("X", 1, 1), y = normal("Y", 0, 1);
  written.event(written.computed("G", "Difference", {of(x), of(y)}), EventRelation::Less, 0);
  written.model.studies = {{{x, 0}, "", {1, 2}}, {{y, 0}, "", {10, 20}}};
  Evaluator& system = start();
  for (const auto& [step, value] : {std::pair(1, -9.0), {2, -8.0}, {3, -19.0}, {4, -18.0}}) {
    ASSERT_EQ(DRCHPS(*analysis_, step), Status::Ok);
    ASSERT_EQ(system.evaluate(std::array{0.0, 0.0}), Status::Ok);
    EXPECT_EQ(system.limitState(0), value) << step;
  }
}

}  // namespace
}  // namespace korvelt

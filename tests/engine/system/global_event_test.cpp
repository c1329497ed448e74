#include "engine/system/global_event.h"

#include <gtest/gtest.h>

#include <cmath>

#include "distributions/standard_normal.h"
#include "engine/hand_written_model.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

// P(T < 0) of a normal T with deviation 1, whose mean is the input.
class NormalBelowZero : public InnerAnalysis {
 public:
  Status value(Numbers inputs, double, double& z) override {
    z = std::exp(DISLNP(-inputs[0]));
    return Status::Ok;
  }
  Status fractile(Numbers, double, double&) override { return Status::Failed; }
  Status derivatives(Numbers inputs, double, std::span<const int> list, Slopes& slopes) override {
    slopes.byInputs.assign(list.size(),
                           -std::exp(-inputs[0] * inputs[0] / 2) / std::sqrt(2 * M_PI));
    return Status::Ok;
  }
  std::string_view doubt() const override { return "A part has an edge."; }
  Status store(ResultWriter&, const PartKey&) override { return Status::Ok; }
};

// P(T < 0) above 0.01, for a normal mean of T.
class GlobalEventTest : public testing::Test {
 protected:
  Status run(double mean, double deviation) {
    HandWrittenModel written;
    written.model.subproblems.emplace_back().kind = ProblemKind::GlobalEvent;
    written.model.globalEvent = 1;
    written.subproblem = 1;
    const int m =
        written.distributed("M", family::normal, sequence::meanDeviation, {mean, deviation});
    ModelVariable::EventProbability rule;
    rule.subproblem = 0;
    rule.users.resize(1);
    const int probability = written.variable("P", rule, {of(m)});
    written.event(probability, EventRelation::Greater, 0.01);
    written.model.sensitivities = {{{m, 0}, {}}};

    Analysis analysis(written.finish(), standardOptions());
    analysis.top().attach(probability, std::make_unique<NormalBelowZero>());
    const Status status = analysis.top().initialise();
    return status != Status::Ok
               ? status
               : DRGBFM(analysis, {.sensitivities = true, .importance = true}, nullptr, result);
  }

  ShownMessages shown;
  SystemResult result;
};

TEST_F(GlobalEventTest, DependsOnTheProbabilityOfAnInnerEvent) {
  ASSERT_EQ(run(3, 0.5), Status::Ok) << shown.text();
  EXPECT_NEAR(std::exp(*result.logForm), 0.0889411316, 1e-5);
  EXPECT_NEAR(result.cutSets[0].linearisation.points[0].z[0], 2.32634787, 1e-3);
  const SystemIndices indices = FSTOBE(result);
  EXPECT_NEAR(*indices.form, 1.34730425, 1e-4);
  EXPECT_NEAR(indices.byParameters[0], 2, 1e-3);  // d beta / d mean = 1 / 0.5
  EXPECT_NE(shown.text().find("FORM  Reliability index:       1.3473"), std::string::npos);
}

TEST_F(GlobalEventTest, IsFoundWhereTheProbabilityIsFlatAtTheMedians) {
  ASSERT_EQ(run(12, 2), Status::Ok) << shown.text();
  EXPECT_NEAR(*FSTOBE(result).form, (12 - 2.32634787) / 2, 1e-3);
  // What the search tells on its way concerns nobody.
  EXPECT_TRUE(shown.text().starts_with("      A part has an edge.\n      FORM")) << shown.text();
}

TEST_F(GlobalEventTest, SaysThatItNeverHappens) {
  EXPECT_EQ(run(12, 0.1), Status::Failed);
  EXPECT_NE(shown.text().find("the event never happens"), std::string::npos) << shown.text();
}

}  // namespace
}  // namespace korvelt

// Variables that are themselves analyses take their inputs through the evaluator around them.
#include <gtest/gtest.h>

#include "engine/evaluation/analysis.h"
#include "engine/hand_written_model.h"
#include "support/shown_messages.h"

namespace korvelt {
namespace {

// The "analysis" of a subproblem with one variable: its value at the coordinate v.
class ValueOfSubproblem : public InnerAnalysis {
 public:
  ValueOfSubproblem(Evaluator& evaluator, const ModelVariable::Inner& rule)
      : evaluator_(evaluator), rule_(rule) {}

  Status value(Numbers inputs, double v, double& z) override {
    evaluator_.setInputs(rule_.users, inputs);
    const Status status = evaluator_.evaluate({&v, 1});
    if (status == Status::Ok) z = evaluator_.limitState(0);
    return status;
  }
  Status fractile(Numbers, double, double&) override { return Status::Failed; }
  Status derivatives(Numbers inputs, double v, std::span<const int> inputList,
                     Slopes& slopes) override {
    double z = 0;
    if (const Status status = value(inputs, v, z); status != Status::Ok) return status;
    slopes.byInputs.clear();
    for (const int input : inputList) {
      double sum = 0;
      for (const InputPlace& user : rule_.users[static_cast<std::size_t>(input)]) {
        std::vector<double> dz(evaluator_.point().z.size());
        if (const Status status = evaluator_.derivatives(user, dz); status != Status::Ok)
          return status;
        sum += dz.back();
      }
      slopes.byInputs.push_back(sum);
    }
    return evaluator_.gradient(0, {&slopes.byV, 1});
  }
  Status store(ResultWriter&, const PartKey&) override { return Status::Ok; }

 private:
  Evaluator& evaluator_;
  const ModelVariable::Inner& rule_;
};

// X = M + D u is a generated distribution; M comes from the outer model, D is a number within.
TEST(InnerAnalyses, TakeInputsFromOutside) {
  const ShownMessages shown;
  HandWrittenModel written;
  const int mean = written.distributed("M", family::normal, sequence::meanDeviation, {10, 2});
  written.model.subproblems.emplace_back().kind = ProblemKind::Generated;
  written.subproblem = 1;
  const int inside =
      written.distributed("X'", family::normal, sequence::meanDeviation, {of(mean), 3});
  written.event(inside, EventRelation::Less, 0);
  written.subproblem = 0;
  ModelVariable::Generated rule;
  rule.subproblem = 1;
  rule.users = {{{inside, 0}}, {{inside, 1}}};
  const int x = written.variable("X", rule, {of(mean), 3});
  written.event(written.computed("G", "Product", {of(x), 2}), EventRelation::Less, 0);

  Analysis analysis(written.finish(), standardOptions());
  Evaluator& system = analysis.system();
  for (Evaluator& each : analysis.evaluators) ASSERT_EQ(each.initialise(), Status::Ok);
  system.attach(x, std::make_unique<ValueOfSubproblem>(
                       analysis.evaluators[1],
                       std::get<ModelVariable::Generated>(analysis.model.variables[x].kind)));

  const std::array v{1.0, -2.0};
  ASSERT_EQ(system.evaluate(v), Status::Ok) << shown.text();
  EXPECT_EQ(system.limitState(0), 2 * (12 - 6));
  std::array<double, 2> gradient{};
  ASSERT_EQ(system.gradient(0, gradient), Status::Ok);
  EXPECT_EQ(gradient, (std::array{4.0, 6.0}));

  // The deviation within is known outside by its own place.
  const InputPlace deviation{inside, 1};
  std::vector<double> slopes(system.point().z.size());
  ASSERT_EQ(system.derivatives(deviation, slopes), Status::Ok);
  EXPECT_EQ(slopes.back(), 2 * -2.0);
  const ShiftedInput shifted(system, deviation, 4);
  ASSERT_EQ(system.evaluate(v), Status::Ok);
  EXPECT_EQ(system.limitState(0), 2 * (12 - 8));
}

}  // namespace
}  // namespace korvelt

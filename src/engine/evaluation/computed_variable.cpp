// Variables that are functions of others.
#include "engine/evaluation/variable_kinds.h"
#include "engine/model/sources.h"

namespace korvelt {
namespace {

class ComputedVariable final : public EvaluatedVariable {
 public:
  ComputedVariable(EvaluationSpace& space, int index)
      : EvaluatedVariable(space, index),
        rule_(std::get<ModelVariable::Computed>(model().kind).function),
        function_(bindFunction(space.model.functions, rule_)),
        sources_(inputs().size()) {
    if (space.limitStateForm == LimitStateForm::Other) function_->takeOtherForm();
    for (std::size_t i = 0; i < sources_.size(); ++i) {
      const auto& source = model().inputs[i].source;
      if (!source) continue;
      sources_[i] = {space.variables[static_cast<std::size_t>(source->variable)].get(),
                     source->index};
    }
  }

  Status evaluate() override {
    takeInputs();
    const CallReason reason =
        function_->calls().values == 0 ? CallReason::FirstCall : space_.reason;
    return told(function_->value(inputs(), reason, z()));
  }

  Status curvature(int first, int second, std::span<double> d2z) override {
    const ArgumentSlope one{{first, incrementOf(first)}, byInput(first)};
    const ArgumentSlope other{{second, incrementOf(second)}, byInput(second)};
    return told(function_->curvature(inputs(), z(), one, other, d2z));
  }

  double increment(int coordinate) override {
    return isCopy(space_.model, model()) ? incrementOf(0)
                                         : EvaluatedVariable::increment(coordinate);
  }

  FunctionCalls calls() const override { return function_->calls(); }
  std::span<FunctionSides* const> edges() const override { return function_->edges(); }

 protected:
  Status computeByInputs(std::span<const int> numbers, Matrix& dz) override {
    steps_.clear();
    for (const int number : numbers) steps_.push_back({number, incrementOf(number)});
    return told(function_->slopes(inputs(), z(), steps_, dz));
  }

 private:
  // An argument moves as its variable does when that makes the step of a difference.
  double incrementOf(int number) {
    const auto& [variable, coordinate] = sources_[static_cast<std::size_t>(number)];
    return variable ? variable->increment(coordinate)
                    : parameterIncrement(input(number), space_.search.differences);
  }

  Status told(Status status) const {
    if (status == Status::Failed && space_.report == Report::On)
      FUERRM(space_.model.functions, rule_, function_->failure(), model().name);
    return status;
  }

  struct Source {
    EvaluatedVariable* variable = nullptr;
    int coordinate = 0;
  };

  const int rule_;
  const std::unique_ptr<Function> function_;
  std::vector<Source> sources_;  // of each argument; none for numbers
  std::vector<ArgumentStep> steps_;
};

}  // namespace

std::unique_ptr<EvaluatedVariable> makeComputed(EvaluationSpace& space, int index) {
  return std::make_unique<ComputedVariable>(space, index);
}

}  // namespace korvelt

// Inputs of variables: where they are used, and how they are changed while an analysis runs.
#include <algorithm>
#include <cmath>
#include <utility>

#include "base/messages.h"
#include "base/refusal.h"
#include "engine/evaluation/evaluator_state.h"
#include "engine/evaluation/variable_kinds.h"

namespace korvelt {

bool leadsTo(const AnalysisModel& model, std::span<const InputPlace> users, InputPlace place) {
  return std::ranges::any_of(users, [&](const InputPlace& user) {
    if (user == place) return true;
    const auto* inner = innerRule(model.variables[static_cast<std::size_t>(user.variable)]);
    return inner != nullptr &&
           leadsTo(model, inner->users[static_cast<std::size_t>(user.input)], place);
  });
}

NumberedInput Evaluator::State::numbered(InputPlace place) const {
  const ModelVariable& variable = space.model.variables[static_cast<std::size_t>(place.variable)];
  if (variable.group < 0) return {place.variable, place.input};
  return {variable.group,
          numberInGroup(this->variable(variable.group), variable.position, place.input)};
}

double Evaluator::input(InputPlace place) const {
  std::optional<double> value;
  state_->forEachUse(place, [&](NumberedInput input) {
    if (!value) value = state_->variable(input.variable).input(input.number);
  });
  if (value) return *value;
  return model()
      .variables[static_cast<std::size_t>(place.variable)]
      .inputs[static_cast<std::size_t>(place.input)]
      .value;
}

Status Evaluator::setInput(InputPlace place, double value) {
  const double before = input(place);
  Status status = Status::Ok;
  const auto set = [&](double wanted) {
    state_->forEachUse(place, [&](NumberedInput input) {
      EvaluatedVariable& each = state_->variable(input.variable);
      each.setInput(input.number, wanted);
      const Status outcome = each.prepare();
      if (status == Status::Ok) status = outcome;
    });
  };
  set(value);
  state_->forgetDerivatives();
  state_->isWhole = false;
  if (status == Status::Ok) return status;
  const Status failure = std::exchange(status, Status::Ok);
  set(before);
  return failure;
}

void Evaluator::setInputs(const std::vector<std::vector<InputPlace>>& users, Numbers values) {
  bool changed = false;
  for (std::size_t i = 0; i < users.size(); ++i) {
    for (const InputPlace& place : users[i]) {
      state_->forEachUse(place, [&](NumberedInput input) {
        EvaluatedVariable& each = state_->variable(input.variable);
        if (each.input(input.number) == values[i]) return;
        each.setInput(input.number, values[i]);
        changed = true;
      });
    }
  }
  if (!changed) return;
  state_->forgetDerivatives();
  state_->isWhole = false;
}

Status Evaluator::increment(InputPlace place, double& step) {
  const auto given = std::ranges::find(model().sensitivities, place, &SensitivityParameter::place);
  const double wanted = given != model().sensitivities.end() && given->increment
                            ? *given->increment
                            : parameterIncrement(input(place), state_->space.search.differences);
  if (wanted == 0 || !std::isfinite(wanted))
    return refuseNow("There is no increment for derivatives by input", place.input + 1,
                     "of variable",
                     model().variables[static_cast<std::size_t>(place.variable)].name);
  step = wanted;
  return Status::Ok;
}

}  // namespace korvelt

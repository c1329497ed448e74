// Variables that are themselves analyses take all that their subproblem needs from outside as
// inputs, and all its own numbers, so that these can be studied from outside.
#include <map>

#include "distributions/numbers.h"
#include "engine/model/sources.h"
#include "engine/model/steps.h"

namespace korvelt {
namespace {

struct InnerInput {
  ModelInput input;
  std::vector<InputPlace> users;
};

// What a spline distribution has behind its bounds only describes it.
bool isSpecification(const ModelVariable& variable, int input) {
  const auto* distributed = std::get_if<ModelVariable::Distributed>(&variable.kind);
  return distributed != nullptr && distributed->family == family::spline && input >= 2;
}

// First the coordinates from outside, by variable and coordinate; then the numbers, by variable and
// input.
std::vector<InnerInput> inputsOf(AnalysisModel& model, int subproblem) {
  std::map<std::pair<int, int>, InnerInput> sources;
  std::vector<InnerInput> numbers;
  for (std::size_t i = 0; i < model.variables.size(); ++i) {
    const ModelVariable& variable = model.variables[i];
    if (variable.subproblem != subproblem || variable.group >= 0) continue;
    forEachInput(model.variables, static_cast<int>(i), [&](InputPlace place, ModelInput& input) {
      if (!input.source) {
        const ModelVariable& user = model.variables[static_cast<std::size_t>(place.variable)];
        if (!isSpecification(user, place.input)) numbers.push_back({input, {place}});
        return;
      }
      const auto [source, coordinate] = *input.source;
      if (model.variables[static_cast<std::size_t>(source)].subproblem == subproblem) return;
      InnerInput& from = sources[{source, coordinate}];
      from.input = input;
      from.users.push_back(place);
    });
  }
  std::vector<InnerInput> all;
  for (auto& [coordinate, input] : sources) all.push_back(std::move(input));
  all.insert(all.end(), std::make_move_iterator(numbers.begin()),
             std::make_move_iterator(numbers.end()));
  return all;
}

void connect(AnalysisModel& model, ModelVariable& variable, ModelVariable::Inner& inner) {
  variable.inputs.clear();
  for (InnerInput& each : inputsOf(model, inner.subproblem)) {
    variable.inputs.push_back(std::move(each.input));
    inner.users.push_back(std::move(each.users));
  }
}

}  // namespace

Status connectInnerAnalyses(Draft& draft) {
  AnalysisModel& model = draft.model;
  for (ModelVariable& variable : model.variables)
    if (auto* generated = std::get_if<ModelVariable::Generated>(&variable.kind))
      connect(model, variable, *generated);
  for (ModelVariable& variable : model.variables)  // may contain generated distributions
    if (auto* probability = std::get_if<ModelVariable::EventProbability>(&variable.kind))
      connect(model, variable, *probability);
  return Status::Ok;
}

}  // namespace korvelt

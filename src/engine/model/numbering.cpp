// The final numbers of variables and of subproblems, in all places that refer to them.
#include <algorithm>

#include "engine/model/steps.h"

namespace korvelt {
namespace {

void renumber(int& variable, const std::vector<int>& numbers) {
  if (variable >= 0) variable = numbers[static_cast<std::size_t>(variable)];
}

template <class Kind>
void renumberKind(Kind&, const std::vector<int>&) {}
void renumberKind(ModelVariable::Group& group, const std::vector<int>& numbers) {
  for (int& member : group.members) renumber(member, numbers);
}
void renumberKind(ModelVariable::TimeDerivative& derivative, const std::vector<int>& numbers) {
  for (int& each : derivative.sequence) renumber(each, numbers);
}

void renumberAll(AnalysisModel& model, const std::vector<int>& numbers) {
  for (ModelVariable& variable : model.variables) {
    for (ModelInput& input : variable.inputs)
      if (input.source) renumber(input.source->variable, numbers);
    for (int* each : {&variable.group, &variable.derivative, &variable.derivativeOf})
      renumber(*each, numbers);
    std::visit([&](auto& kind) { renumberKind(kind, numbers); }, variable.kind);
  }
  for (Subproblem& problem : model.subproblems) {
    for (SingleEvent& event : problem.events) {
      renumber(event.left.variable, numbers);
      if (event.measured) renumber(event.measured->variable, numbers);
    }
  }
  ProcessInTime& process = model.process;
  for (int* each :
       {&model.analysedVariable, &process.time, &process.start, &process.duration, &process.step})
    renumber(*each, numbers);
}

// Whoever refers to a correlated variable refers to its coordinate of the group from now on.
void referToGroups(AnalysisModel& model) {
  const auto refer = [&](ModelCoordinate& coordinate) {
    const ModelVariable& variable = model.variables[static_cast<std::size_t>(coordinate.variable)];
    if (variable.group >= 0) coordinate = {variable.group, variable.position};
  };
  for (ModelVariable& variable : model.variables) {
    for (ModelInput& input : variable.inputs)
      if (input.source) refer(*input.source);
    if (auto* derivative = std::get_if<ModelVariable::TimeDerivative>(&variable.kind)) {
      for (int& each : derivative->sequence) {
        const int group = model.variables[static_cast<std::size_t>(each)].group;
        if (group >= 0) each = group;
      }
    }
  }
  for (Subproblem& problem : model.subproblems) {
    for (SingleEvent& event : problem.events) {
      refer(event.left);
      if (event.measured) refer(*event.measured);
    }
  }
}

}  // namespace

Status numberVariables(Draft& draft) {
  renumberAll(draft.model, draft.sort());
  referToGroups(draft.model);
  return Status::Ok;
}

Status numberSubproblems(Draft& draft) {
  AnalysisModel& model = draft.model;
  if (model.nested()) return Status::Ok;
  model.subproblems.erase(model.subproblems.begin());
  --model.system;
  for (ModelVariable& variable : model.variables) {
    --variable.subproblem;
    if (auto* generated = std::get_if<ModelVariable::Generated>(&variable.kind))
      --generated->subproblem;
  }
  return Status::Ok;
}

}  // namespace korvelt

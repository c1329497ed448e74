// The final numbers of variables and subproblems.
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
    for (ModelInput& input : variable.inputs) {
      if (input.source) renumber(input.source->variable, numbers);
    }
    for (int* each : {&variable.group, &variable.derivative, &variable.derivativeOf}) {
      renumber(*each, numbers);
    }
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
       {&model.analysedVariable, &process.time, &process.start, &process.duration, &process.step}) {
    renumber(*each, numbers);
  }
}

// Only nested analyses have an outer loop; in others the system stands first.
void numberSubproblems(Draft& draft) {
  AnalysisModel& model = draft.model;
  if (draft.nested) {
    model.globalEvent = draftProblem::outer;
    model.system = draftProblem::system;
    return;
  }
  model.subproblems.erase(model.subproblems.begin());
  for (ModelVariable& variable : model.variables) --variable.subproblem;
}

}  // namespace

Status numberVariables(Draft& draft) {
  std::vector<int> numbers(draft.order.size());
  std::vector<ModelVariable> sorted;
  sorted.reserve(draft.order.size());
  for (const int index : draft.order) {
    numbers[static_cast<std::size_t>(index)] = static_cast<int>(sorted.size());
    sorted.push_back(std::move(draft.variable(index)));
  }
  draft.model.variables = std::move(sorted);
  renumberAll(draft.model, numbers);
  numberSubproblems(draft);
  return Status::Ok;
}

}  // namespace korvelt

// Where searches start and how far they may go, as the engineer has assigned it.
#include <algorithm>

#include "base/messages.h"
#include "engine/model/search_kind.h"
#include "engine/model/sources.h"
#include "engine/model/steps.h"
#include "engine/objects/assignments.h"
#include "engine/objects/points.h"

namespace korvelt {
namespace {

// A coordinate of a variable, or where its group has it.
ModelCoordinate placeOf(const AnalysisModel& model, int variable, int coordinate) {
  const ModelVariable& each = model.variables[static_cast<std::size_t>(variable)];
  if (each.group >= 0) return {each.group, each.position};
  return {variable, coordinate};
}

bool usesStartingPoints(const Draft& draft) {
  return draft.searchesDesignPoints() || draft.deterministic();
}

bool contains(const std::vector<int>& variables, int variable) {
  return std::ranges::find(variables, variable) != variables.end();
}

// Those values that are given for variables of the subproblem, in calculation order: by the event
// or, where it gives none, by the variables on which it depends.
void readStart(Draft& draft, const Subproblem& problem, SingleEvent& event) {
  if (event.record != noRecord && get(event.record, eventRecord.start) != noRecord) {
    for (const EventStartEntry& entry : PIGESP(event.record)) {
      const int variable = draft.find(entry.variable, draftProblem::system);
      if (!entry.value || variable < 0) continue;
      const ModelCoordinate at = placeOf(draft.model, variable, std::max(entry.coordinate, 1) - 1);
      if (contains(problem.order, at.variable)) event.start.push_back({at, *entry.value});
    }
  }
  const std::vector<int>& sources = draft.variable(event.left.variable).sources;
  for (const ModelVariable& variable : draft.model.variables) {
    for (const GivenValue& given : variable.start) {
      const bool isGiven =
          std::ranges::find(event.start, given.at, &GivenValue::at) != event.start.end();
      if (!isGiven && contains(sources, given.at.variable) &&
          contains(problem.order, given.at.variable))
        event.start.push_back(given);
    }
  }
  std::ranges::sort(event.start, {}, [&](const GivenValue& given) {
    return draft.variable(given.at.variable).z + given.at.index;
  });
}

// The random number of which a variable is a copy; null: there is none.
ModelVariable* originalOf(AnalysisModel& model, const ModelVariable& copy) {
  if (!isCopy(model, copy)) return nullptr;
  const auto variableAt = [&](int index) {
    return &model.variables.at(static_cast<std::size_t>(index));
  };
  const ModelCoordinate source = *copy.inputs[0].source;
  ModelVariable* original = variableAt(source.variable);
  if (const auto* group = std::get_if<ModelVariable::Group>(&original->kind))
    original = variableAt(group->members.at(static_cast<std::size_t>(source.index)));
  if (!isRandom(*original)) return originalOf(model, *original);
  return original->dimension == 1 ? original : nullptr;
}

// What a copy can't be, its original can't be either.
void limit(ModelVariable& original, int copy) {
  const auto [normal, lower, upper, areEnds] = PIGEOB(copy);
  SearchInterval& interval = areEnds ? original.ends : original.limits;
  const bool hasSome = interval.lower || interval.upper;
  if (!(lower || upper) || (hasSome && normal != interval.normal)) return;
  interval.normal = normal;
  if (lower) interval.lower = std::max(*lower, interval.lower.value_or(*lower));
  if (upper) interval.upper = std::min(*upper, interval.upper.value_or(*upper));
}

}  // namespace

Status readStartingPoints(Draft& draft) {
  if (!usesStartingPoints(draft)) return Status::Ok;
  for (std::size_t i = 0; i < draft.model.variables.size(); ++i) {
    ModelVariable& variable = draft.model.variables[i];
    if (!isRandom(variable) || variable.record == noRecord ||
        get(variable.record, variableRecord.start) == noRecord)
      continue;
    const VariableStart start = PIGEVS(variable.record);
    for (std::size_t k = 0; k < start.size(); ++k) {
      if (!start[k]) continue;
      const ModelCoordinate at = placeOf(draft.model, static_cast<int>(i), static_cast<int>(k));
      variable.start.push_back({at, *start[k]});
    }
  }
  for (const int problem : {draftProblem::system, draftProblem::outer})
    for (SingleEvent& event : draft.problem(problem).events)
      readStart(draft, draft.problem(problem), event);
  return Status::Ok;
}

Status readSearchLimits(Draft& draft) {
  if (!draft.searchesDesignPoints()) return Status::Ok;
  bool isUseless = false;
  for (ModelVariable& variable : draft.model.variables) {
    if (!isRandom(variable) || variable.record == noRecord || variable.dimension != 1) continue;
    limit(variable, variable.record);
    const SearchKind kind = searchKindOf(draft.model, variable.subproblem);
    const bool knowsNone = draft.options.search(kind).method == SearchMethod::Rfcir;
    isUseless = isUseless || ((variable.limits.lower || variable.limits.upper) && knowsNone);
  }
  for (const ModelVariable& variable : draft.model.variables) {
    ModelVariable* const original = originalOf(draft.model, variable);
    if (original) limit(*original, variable.record);
  }
  if (isUseless)
    say(Level::Note, "Optimisation bounds of variables don't count: the RFCIR search knows none");
  return Status::Ok;
}

}  // namespace korvelt

// The point at which a deterministic analysis evaluates the model, and what it reports.
#include <algorithm>

#include "base/messages.h"
#include "engine/model/inputs.h"
#include "engine/model/steps.h"
#include "engine/objects/points.h"

namespace korvelt {
namespace {

constexpr std::size_t mostReported = 20;

// A value for a constant takes the place of its own.
void addEntry(Draft& draft, const VariablePoint::Entry& entry) {
  const int index = draft.find(entry.variable, draftProblem::system);
  if (index < 0) return;
  ModelVariable& variable = draft.variable(index);
  if (!std::holds_alternative<ModelVariable::Constant>(variable.kind)) {
    draft.model.point.entries.push_back({index, entry.fractile, entry.value});
  } else if (entry.fractile) {
    say(Level::Note, GTVRNM(variable.record),
        "is fixed. Fractile cannot be calculated and is ignored.");
  } else {
    variable.inputs.at(0) = {.value = entry.value, .source = {}, .sensitive = false};
  }
}

// The variable of the system through which another one acts: its group, or the generated
// distribution that it belongs to.
int representative(Draft& draft, int variable) {
  const ModelVariable& each = draft.variable(variable);
  if (each.group >= 0) return representative(draft, each.group);
  if (each.subproblem < draftProblem::firstGenerated) return variable;
  return generatedWith(draft.model, each.subproblem);
}

// The analysed variable, then all that depends on the studied one, the last one first.
void findReported(Draft& draft) {
  std::vector<int> reported{draft.model.analysedVariable};
  if (!draft.model.studies.empty()) {
    const int studied = representative(draft, draft.model.studies[0].place.variable);
    const std::vector<int>& dependants = draft.variable(studied).dependants;
    std::copy_if(dependants.rbegin(), dependants.rend(), std::back_inserter(reported),
                 [&](int each) { return each != draft.model.analysedVariable; });
  }
  std::vector<ModelCoordinate>& coordinates = draft.model.point.reported;
  for (const int each : reported) {
    for (int i = 0; i < draft.variable(each).dimension; ++i)
      if (coordinates.size() < mostReported) coordinates.push_back({each, i});
  }
}

}  // namespace

Status readDeterministicPoint(Draft& draft) {
  if (!draft.deterministic()) return Status::Ok;
  DeterministicPoint& point = draft.model.point;
  if (draft.model.analysedVariable < 0) {
    point.kind = pointOfEvent(PDGENA(draft.object)) == "Starting Point"
                     ? DeterministicPoint::Kind::StartingPoint
                     : DeterministicPoint::Kind::Origin;
    return Status::Ok;
  }
  VariablePoint assigned;
  if (PIDTVT(PDGENA(draft.object), assigned) != Status::Ok) return Status::Failed;
  point.kind = assigned.kind.starts_with("Mean") ? DeterministicPoint::Kind::MeanBased
                                                 : DeterministicPoint::Kind::MedianBased;
  for (const VariablePoint::Entry& each : assigned.entries) addEntry(draft, each);
  findReported(draft);
  return Status::Ok;
}

}  // namespace korvelt

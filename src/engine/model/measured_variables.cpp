// The variables that observations have measured. Where that has no meaning the event keeps none;
// of an equality, which stands for the measured value, a message tells.
#include "base/messages.h"
#include "engine/model/inputs.h"
#include "engine/model/steps.h"

namespace korvelt {
namespace {

// The generated distribution that has this variable as its definition, or -1.
int generatedFrom(Draft& draft, int definition) {
  const int problem = draft.variable(definition).subproblem;
  const int sum = draft.problem(problem).events.at(0).left.variable;
  if (draft.variable(sum).inputs.at(0).source->variable != definition) return -1;
  return generatedWith(draft.model, problem);
}

// The variable with this record, wherever it is.
int findAnywhere(Draft& draft, int record) {
  const int problems = static_cast<int>(draft.model.subproblems.size());
  for (int problem = draftProblem::system; problem < problems; ++problem)
    if (const int found = draft.find(record, problem); found >= 0) return found;
  return -1;
}

}  // namespace

Status findMeasured(Draft& draft) {
  for (SingleEvent& event : draft.problem(draftProblem::system).events) {
    if (!event.measured) continue;
    const int record = event.measured->variable;
    const auto tell = [&](const std::string& reason) {
      say(Level::Note, "Single Event", GTVRNM(event.record) + ":", "Variable",
          GTVRNM(record) + reason);
    };
    const int found = findAnywhere(draft, record);
    const int problem = found < 0 ? -1 : draft.variable(found).subproblem;
    if (problem == draftProblem::system) {
      event.measured->variable = found;
    } else if (event.relation != EventRelation::Equal) {
      event.measured.reset();
    } else if (problem < 0) {
      tell(" is assigned as measurement variable but is not a part of the model. Ignored.");
      event.measured.reset();
    } else if (problem == draftProblem::outer) {
      tell(
          ". The model defines a nested analysis. Assignment of measurement variables is ignored.");
      event.measured.reset();
    } else if (const int generated = generatedFrom(draft, found); generated >= 0) {
      event.measured = {generated, 0};
    } else {
      tell(
          ". The variable is within the definition list for a Generated Distribution and can "
          "presently not be used as a measurement variable.");
      return Status::Failed;
    }
  }
  return Status::Ok;
}

}  // namespace korvelt

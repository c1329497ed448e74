// By which inputs there are sensitivities, and which inputs are studied.
#include <algorithm>

#include "base/messages.h"
#include "engine/model/inputs.h"
#include "engine/model/sources.h"
#include "engine/model/steps.h"
#include "engine/objects/assignments.h"
#include "engine/results/queries.h"

namespace korvelt {
namespace {

// By how much the engineer wants an input to move.
std::optional<double> assignedIncrement(const AnalysisModel& model, InputPlace place) {
  const auto [variable, input] = definedAt(model, place);
  const ModelVariable& owner = model.variables[static_cast<std::size_t>(variable)];
  std::optional<double> increment;
  if (owner.record == noRecord ||
      PIGEPI(owner.name, input + 1, IncrementFor::Sensitivity, increment) != Status::Ok ||
      increment != 0)
    return increment;
  line("Warning: Sensitivity calculation parameter increment is skipped for");
  if (!std::holds_alternative<ModelVariable::Constant>(owner.kind))
    MSGTXT(1, "parameter no. " + std::to_string(input + 1) + " of");
  MSGTXT(1, "variable " + GTVRNM(owner.record) + " since increment is zero.");
  MSGUSE(Level::Warning);
  return {};
}

// ---- Parameter studies

// The study, unless something keeps the input from being studied, which a message tells then.
std::optional<ParameterStudy> read(Draft& draft, const AssignedStudy& assigned) {
  const std::string description =
      inputInWords(assigned.variable, PIGEPN(assigned.variable, assigned.input));
  const int record = PDFIRE(ModelObject::Variable, assigned.variable);
  const int variable = findVariable(draft.model, record);
  const auto input = static_cast<std::size_t>(assigned.input - 1);
  if (record == noRecord || variable < 0)
    line(assigned.variable, "does not enter the current calculation");
  else if (const auto& inputs = draft.variable(variable).inputs;
           input >= inputs.size() || inputs[input].source)
    line(description, "does not have a numerical value.");
  else if (assigned.values.empty())
    line("No values are defined for parameter study");
  else
    return ParameterStudy{{variable, assigned.input - 1}, description, assigned.values};
  say(Level::Note, "Parameter study on", description, "ignored.");
  return {};
}

}  // namespace

Status findSensitivities(Draft& draft) {
  AnalysisModel& model = draft.model;
  if (draft.deterministic()) return Status::Ok;
  const bool increments = DSNREC(incrementRecord) > 0;
  for (std::size_t i = 0; i < model.variables.size(); ++i) {
    if (model.variables[i].subproblem != model.top() || model.variables[i].group >= 0) continue;
    forEachInput(model.variables, static_cast<int>(i), [&](InputPlace place, ModelInput& input) {
      if (!input.sensitive) return;
      model.sensitivities.push_back(
          {place, increments ? assignedIncrement(model, place) : std::nullopt});
    });
  }
  return Status::Ok;
}

Status readStudies(Draft& draft) {
  for (const AssignedStudy& assigned : draft.request.studies)
    if (std::optional<ParameterStudy> study = read(draft, assigned))
      draft.model.studies.push_back(std::move(*study));
  return Status::Ok;
}

}  // namespace korvelt

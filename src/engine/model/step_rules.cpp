// What happens to the variables of a discrete process from one step to the next: some are drawn
// anew, some take over the value of another one, the others stay.
#include <algorithm>

#include "base/messages.h"
#include "engine/model/process_times.h"
#include "engine/model/sources.h"
#include "engine/model/steps.h"
#include "engine/objects/assignments.h"

namespace korvelt {
namespace {

class StepRules {
 public:
  explicit StepRules(Draft& draft) : draft_(draft), process_(draft.model.process) {}

  // The analysed variable and the time step count, with all on which they depend, now or from the
  // step before.
  Status read() {
    std::vector<char> met(draft_.model.variables.size(), 0);
    const auto readWith = [&](int top) {
      for (const int each : draft_.variable(top).sources)
        if (met[static_cast<std::size_t>(each)]++ == 0) read(each);
    };
    readWith(draft_.model.analysedVariable);
    readWith(process_.step);
    for (std::size_t i = 0; i < process_.recursions.size(); ++i)
      readWith(process_.recursions[i].from.variable);
    return status_;
  }

 private:
  // The coordinates of a variable by their records: each member of a group has a rule of its own.
  struct Coordinate {
    int record, number;  // from 1
    std::string name;
  };
  std::vector<Coordinate> coordinatesOf(int variable) {
    const ModelVariable& each = draft_.variable(variable);
    std::vector<Coordinate> coordinates;
    if (const auto* group = std::get_if<ModelVariable::Group>(&each.kind))
      for (const int member : group->members)
        coordinates.push_back({draft_.variable(member).record, 1, draft_.variable(member).name});
    else if (each.record != noRecord)
      for (int i = 1; i <= each.dimension; ++i) coordinates.push_back({each.record, i, each.name});
    return coordinates;
  }

  void read(int variable) {
    const std::vector<Coordinate> coordinates = coordinatesOf(variable);
    std::vector<std::string> drawn, kept, updated, without;
    std::vector<ProcessInTime::Recursion> recursions;
    for (std::size_t i = 0; i < coordinates.size(); ++i) {
      const auto& [record, number, name] = coordinates[i];
      const bool anew = isRandom(draft_.variable(variable)) && PIGEPR(record);
      (anew ? drawn : kept).push_back(name);
      const std::optional<ModelCoordinate> from = sourceOf(record, number);
      (from ? updated : without).push_back(name);
      if (from) recursions.push_back({{variable, static_cast<int>(i)}, *from});
    }
    const bool group = std::holds_alternative<ModelVariable::Group>(draft_.variable(variable).kind);
    const std::string name = draft_.variable(variable).name;
    if (!drawn.empty() && !kept.empty()) {
      line("Discrete Processes: Error in resampling definition.");
      line("All mutually correlated variables must be resampled if anyone is.");
      return tell(kept);
    }
    if (!updated.empty() && !without.empty()) {
      line("Discrete Processes: Error in recursion rule.");
      line(group ? "All mutually correlated variables must have a recursion rule if anyone has."
                 : "All coordinates of variable " + name + " must have a recursion rule.");
      return tell(group ? without : std::vector<std::string>{});
    }
    if (!drawn.empty() && !updated.empty()) {
      line("Discrete Processes: Error in recursion rule.");
      line(group
               ? "Mutually correlated variables must all be resampled or all have recursion rules."
               : "Variable " + name + " cannot be both resampled and have recursion rules.");
      return tell(group ? updated : std::vector<std::string>{});
    }
    if (!drawn.empty()) process_.resampled.push_back(variable);
    process_.recursions.insert(process_.recursions.end(), recursions.begin(), recursions.end());
  }

  // The coordinate whose value this one takes over; a variable outside of the model gives none.
  std::optional<ModelCoordinate> sourceOf(int record, int coordinate) {
    const std::optional<InputValue> from = PIGESU(record, coordinate);
    if (!from) return {};
    const int found =
        draft_.find(PDFIRE(ModelObject::Variable, from->variable), draftProblem::system);
    if (found < 0) return {};
    const ModelVariable& source = draft_.variable(found);
    if (source.group >= 0) return ModelCoordinate{source.group, source.position};
    return ModelCoordinate{found, std::max(from->coordinate, 1) - 1};
  }

  void tell(const std::vector<std::string>& names) {
    if (!names.empty()) line("The variables in question are:");
    for (const std::string& name : names) MSGTXT(1, name);
    MSGUSE(Level::Warning);
    status_ = Status::Failed;
  }

  Draft& draft_;
  ProcessInTime& process_;
  Status status_ = Status::Ok;
};

// The number that a time is; none when a random variable gives it.
std::optional<double> numberOf(Draft& draft, int time) {
  const ModelVariable& variable = draft.variable(time);
  if (!std::holds_alternative<ModelVariable::Constant>(variable.kind)) return {};
  const ModelInput& input = variable.inputs.at(0);
  return input.source ? numberOf(draft, input.source->variable) : input.value;
}

Status countSteps(Draft& draft) {
  ProcessInTime& process = draft.model.process;
  const std::optional<double> duration = numberOf(draft, process.duration);
  const std::optional<double> step = numberOf(draft, process.step);
  process.steps = 1;
  return duration && step ? countPoints(*duration, *step, process.steps) : Status::Ok;
}

}  // namespace

Status readStepRules(Draft& draft) {
  if (!draft.discrete()) return Status::Ok;
  const Status status = StepRules(draft).read();
  return status == Status::Ok ? countSteps(draft) : status;
}

}  // namespace korvelt

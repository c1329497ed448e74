// The variables on which the analysed object depends, directly or through others. They stand in the
// order in which they are met: the inputs of the first one, then those of the next.
#include <algorithm>

#include "database/settings.h"
#include "distributions/tables.h"
#include "engine/functions/refusal.h"
#include "engine/model/steps.h"
#include "engine/objects/splines.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

class VariableReader {
 public:
  explicit VariableReader(Draft& draft)
      : draft_(draft), sensitivities_(Sensitivities(DAGEIC("CAL PAR SENS"))) {}

  // A variable with all that it depends on.
  int read(int record, int subproblem) {
    subproblem_ = subproblem;
    const int index = findOrAdd(record);
    for (; next_ < draft_.model.variables.size(); ++next_) fill(static_cast<int>(next_));
    return index;
  }

  // Failed: some have faults, which messages have told.
  Status status() const { return status_; }

 private:
  enum class Sensitivities { None = 1, Selected, All };

  int findOrAdd(int record) {
    const int found = draft_.find(record, subproblem_);
    return found >= 0 ? found : draft_.add(record, subproblem_);
  }

  void fill(int index) {
    const int record = draft_.variable(index).record;
    const StoredVariable& stored = draft_.stored[record];
    using Type = StoredVariable::Type;
    std::vector<ModelInput> inputs;
    for (std::size_t i = 0; i < stored.values.size(); ++i) {
      inputs.push_back(inputOf(record, static_cast<int>(i) + 1));
    }
    ModelVariable& variable = draft_.variable(index);
    variable.inputs = std::move(inputs);
    switch (stored.type) {
      case Type::Constant:
        variable.kind = ModelVariable::Constant{};
        break;
      case Type::Distributed:
        setDistribution(variable, stored);
        break;
      case Type::Function:
        variable.kind = ModelVariable::Computed{};
        break;
      default:
        break;
    }
  }

  void setDistribution(ModelVariable& variable, const StoredVariable& stored) {
    ModelVariable::Distributed distributed;
    distributed.sequence = stored.sequence;
    distributed.extreme = stored.extreme;
    if (DISNUM(NumberOf::Family, stored.reference, distributed.family) != 0) {
      status_ = refuse(Status::Failed, "Variable", GTVRNM(variable.record),
                       "has an unknown distribution:", stored.reference);
    }
    if (PIISSP(variable.record)) {
      for (const double number : splineSpecification(variable.record)) {
        variable.inputs.emplace_back().value = number;
      }
    }
    variable.kind = std::move(distributed);
  }

  // An input of a variable, from 1.
  ModelInput inputOf(int record, int number) {
    const StoredVariable& stored = draft_.stored[record];
    const StoredVariable::Value& given = stored.values[static_cast<std::size_t>(number - 1)];
    const int object = given.value.object;
    if (given.record == noRecord ||
        (object != noRecord && !DSRECX(object, variableRecord::table))) {
      status_ = refuse(Status::Failed, "The", describe(record, number), "is undefined");
      return {};
    }
    if (object == noRecord) {
      const bool sensitive = sensitivities_ == Sensitivities::All ||
                             (sensitivities_ == Sensitivities::Selected && given.sensitive);
      return {.value = given.value.number, .source = {}, .sensitive = sensitive};
    }
    if (given.value.coordinate > draft_.stored[object].dimension) {
      status_ = refuse(Status::Failed, "The", describe(record, number), "is undefined. Variable",
                       GTVRNM(object), "is not of dimension", given.value.coordinate);
      return {};
    }
    if (sensitivities_ == Sensitivities::Selected && given.sensitive) {
      line("Cannot perform requested sensitivity analysis for", describe(record, number));
      if (stored.type != StoredVariable::Type::Constant) {
        MSGTXT(1, "because it is a random variable");
      }
      MSGUSE(1);
    }
    return {.value = 0,
            .source = ModelCoordinate{findOrAdd(object), std::max(given.value.coordinate, 1) - 1},
            .sensitive = false};
  }

  // Mean of X, variable: C
  static std::string describe(int record, int number) {
    const std::string name = GTVRNM(record);
    if (PIISCV(record)) return "variable: " + name;
    return PIGEPN(record, number) + (PIISFV(record) ? " in " : " of ") + name;
  }

  Draft& draft_;
  const Sensitivities sensitivities_;
  int subproblem_ = draftProblem::system;
  std::size_t next_ = 0;  // to be filled
  Status status_ = Status::Ok;
};

}  // namespace

Status readVariables(Draft& draft) {
  VariableReader reader(draft);
  if (DSRECX(draft.object, variableRecord::table)) {
    draft.model.analysedVariable = reader.read(draft.object, draftProblem::system);
  }
  for (const int problem : {draftProblem::outer, draftProblem::system}) {
    for (SingleEvent& event : draft.problem(problem).events) {
      event.left.variable = reader.read(event.left.variable, problem);
    }
  }
  return reader.status();
}

}  // namespace korvelt

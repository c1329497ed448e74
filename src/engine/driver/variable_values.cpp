#include "base/function_ref.h"
#include "base/messages.h"
#include "engine/driver/run.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

std::optional<double> valueWhere(const InputValue& asked, FunctionRef<Status(Evaluator&)> place) {
  const HiddenMessages quiet(Hidden::All);
  const AnalysisOptions options = DROPTS(RunType::Deterministic);
  const int record = PDFIRE(ModelObject::Variable, asked.variable);
  std::unique_ptr<Analysis> analysis;
  if (record == noRecord || DRPREP({record, options}, analysis) != Status::Ok ||
      place(analysis->system()) != Status::Ok)
    return {};
  const ModelVariable& variable = analysis->model.variables[analysis->model.analysedVariable];
  const int coordinate = asked.coordinate == InputValue::whole ? 1 : asked.coordinate;
  if (coordinate < 1 || coordinate > variable.dimension) return {};
  return analysis->system().point().z[variable.z + coordinate - 1];
}

}  // namespace

std::optional<double> valueAtMeans(const InputValue& variable) {
  double value = 0;  // many are constants
  if (PIISCV(PDFIRE(ModelObject::Variable, variable.variable)) &&
      PIGECS(variable.variable, value) == Status::Ok)
    return value;
  return valueWhere(variable, [](Evaluator& system) { return system.place({}, Anchor::Mean); });
}

std::optional<double> valueAtFractile(const InputValue& variable, double fractile) {
  double value = 0;  // most have a distribution of their own
  if (PIGEFR(variable.variable, FractileOf::Normal, fractile, value)) return value;
  return valueWhere(variable, [&](Evaluator& system) {
    return system.evaluate(std::vector<double>(system.point().v.size(), fractile));
  });
}

}  // namespace korvelt

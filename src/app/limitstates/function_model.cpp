#include "app/limitstates/function_model.h"

#include <algorithm>
#include <cassert>

#include "app/limitstates/library.h"
#include "app/parameters/engine_objects.h"
#include "app/parameters/service_life.h"
#include "app/parameters/values.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "base/messages.h"
#include "base/refusal.h"
#include "base/trace.h"

namespace korvelt {

InputValue inputOf(int value) { return SDVTXT(value, ValueText::EngineVariable); }

FunctionModel::FunctionModel(std::string_view function)
    : function_(function), rules_(inputsOf(function).options) {
  for (const FunctionOptionRule& rule : rules_) options_.push_back(rule.standard);
}

void FunctionModel::option(std::string_view name, const OptionValue& value) {
  const auto rule = std::ranges::find(rules_, name, &FunctionOptionRule::name);
  assert(rule != rules_.end());
  FunctionOption& option = options_[rule - rules_.begin()];
  if (const int* integer = std::get_if<int>(&value)) {
    option.integer = *integer;
  } else if (option.kind == FunctionOption::Kind::Menu) {
    const auto entry = std::ranges::find(rule->entries, std::get<std::string_view>(value));
    assert(entry != rule->entries.end());
    option.integer = static_cast<int>(entry - rule->entries.begin()) + 1;
  } else {
    option.text = std::get<std::string_view>(value);
  }
}

int FunctionModel::findValue(const InputArgument& argument, const InputLists& inputs) const {
  const InputGroup& group = inputs.groups[argument.group];
  const auto source = records_.find(group.table);
  const int value = source == records_.end()
                        ? noRecord
                        : SDVFND(group.parameterOwner, argument.parameter, source->second);
  if (value != noRecord) return value;
  line("Cannot access the", group.data);
  (void)failed("FAPPRB",
               "parameter:", argument.parameter.empty() ? argument.name : argument.parameter);
  return noRecord;
}

Status FunctionModel::findArguments(InputValues& arguments) const {
  const InputLists inputs = inputsOf(function_, options_);
  arguments.clear();
  for (const InputArgument& argument : inputs.arguments) {
    if (const auto given = set_.find(argument.name); given != set_.end()) {
      arguments.push_back(given->second);
      continue;
    }
    const int value = findValue(argument, inputs);
    if (value == noRecord) return Status::Failed;
    arguments.push_back(inputOf(value));
  }
  return Status::Ok;
}

Status FunctionModel::update(std::string_view variable, std::string_view description) const {
  InputValues arguments;
  return findArguments(arguments) == Status::Ok
             ? CMNUFV(variable, description, function_, arguments, options_)
             : Status::Failed;
}

Status FunctionModel::valuesOf(const InputLists& inputs, std::vector<int>& values) const {
  values.clear();
  for (const InputArgument& argument : inputs.arguments) {
    values.push_back(findValue(argument, inputs));
    if (values.back() == noRecord) return Status::Failed;
  }
  return Status::Ok;
}

// ----

Status CMNLSI(FunctionModel& model) {
  const Traced trace("CMNLSI");
  const std::pair<std::string_view, std::string_view> times[] = {{"Start-Time", lifeBegin},
                                                                 {"Final-Time", lifeEnd}};
  for (const auto& [argument, parameter] : times) {
    const InputValue variable = inputOf(serviceLifeValue(parameter));
    if (variable.isNumber()) return failed("CMNLSI", "Cannot access stochastic value:", parameter);
    model.argument(argument, variable);
  }
  return Status::Ok;
}

Status FAPLSI(FunctionModel& model, const Weld& weld) {
  const Traced trace("FAPLSI", weld.madeAt());
  const bool isTube = weld.point.value("ODiam") != noRecord;
  model.option("Owner-Record", weld.madeAt());
  model.option("Geometry-Type", isTube ? "Tube" : "Plate");
  model.record("FAP", weld.point);
  if (FAPGEO(weld.point).thickness > 0) {
    model.argument("Thickness", inputOf(thicknessValue(weld)));
    return Status::Ok;
  }
  line("Fatigue point", weld.point.name(), "has no thickness.");
  return failed("FAPLSI", "Delete it, and create it with a thickness above 0.");
}

Status SNMLSI(FunctionModel& model, const Weld& weld, CurveUse use) {
  const auto snModel = ISPLNK<snModels>(weld);
  const Traced trace("SNMLSI", snModel, use);
  const auto [curve, unitFactor] = SNMSNC(snModel);
  if (curve.empty()) {
    line("No SN curve assigned to", snModel.name());
    return failed("SNMLSI", "Assign it an SN curve first.");
  }
  StochasticSnCurve data;
  ThicknessCorrection correction;
  if (EFGSNC(curve, data) != Status::Ok || thicknessCorrectionOf(snModel, correction) != Status::Ok)
    return failed("SNMLSI");

  int numbers = 3;
  for (const double number : {data.m1, data.logN1, data.m2})
    if (number > 0) ++numbers;
  const bool isCorrected = correction.reference > 0;
  model.record("SNM", snModel);
  model.option("SN-Narg", numbers);
  model.option("SN-ThiCor", isCorrected ? "On" : "Off");
  model.argument("logK0", use == CurveUse::Mean
                              ? InputValue(interceptVariable(snModel))
                              : InputValue(interceptOf(data, unitFactor) - 2 * data.deviation));
  model.argument("RefThick", correction.reference);
  model.argument("CutoffThick", correction.cutoff);
  model.argument("Exponent", correction.exponent);
  return Status::Ok;
}

Status STRLSI(FunctionModel& model, const Weld& weld) {
  const auto stressRange = ISPLNK<stressRanges>(weld);
  const Traced trace("STRLSI", stressRange);
  if (!stressRange.exists() || stressRange.is(StressRangeType::None)) {
    line("No stress range assigned to", stressRange.name());
    return failed("STRLSI", "Assign it a stress range first.");
  }
  model.record("STR", stressRange);
  model.option("Stress-Type", isWeibull(stressRange)                      ? "Weibull-AB"
                              : stressRange.is(StressRangeType::Constant) ? "Constant"
                                                                          : "Sum-Rayleigh");
  if (!stressRange.is(StressRangeType::SumRayleigh)) return WSSLSI(model, UseOfWaves::None);
  if (WSSLSI(model, UseOfWaves::All) != Status::Ok) return Status::Failed;
  return FSILSI(model, weld);
}

}  // namespace korvelt

#include "engine/objects/values.h"

#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"
#include "distributions/tables.h"
#include "engine/objects/splines.h"
#include "engine/objects/value_records.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

bool isNumber(int value) { return value != noRecord && get(value, valueRecord.object) == noRecord; }
bool isNumberOrConstant(int value) {
  return isNumber(value) || (value != noRecord && PIISCV(get(value, valueRecord.object)));
}

// The value records of a variable, or a value record itself; none for other records.
std::optional<std::vector<int>> valuesOf(int record) {
  if (record == noRecord) return {};
  if (DSRECX(record, valueRecord)) return std::vector{record};
  if (DSRECX(record, variableRecord)) return get(record, variableRecord.values);
  return {};
}

// The number of a value record. False: a variable that is no constant gives it, or it is undefined.
bool numberOf(int value, double& number) {
  if (value == noRecord) return false;
  const StoredValue stored = PDGEVA(value);
  if (stored.object == noRecord) {
    number = stored.number;
    return true;
  }
  if (!PIISCV(stored.object)) return false;
  const std::vector<int> values = get(stored.object, variableRecord.values);
  return !values.empty() && numberOf(values.front(), number);
}

}  // namespace

// ---- Tests

bool PIISCS(int record) {
  const auto values = valuesOf(record);
  return values && std::ranges::all_of(*values, isNumberOrConstant);
}
bool PIISNU(int record) {
  const auto values = valuesOf(record);
  return values && std::ranges::all_of(*values, isNumber);
}
bool PIHSNU(int record) {
  const auto values = valuesOf(record);
  return values && std::ranges::any_of(*values, isNumber);
}
bool PIHSUN(int record) {
  const auto values = valuesOf(record);
  return values && std::ranges::count(*values, noRecord) > 0;
}

// ---- The values of a variable

GivenInputs inputsOf(int variable) {
  GivenInputs inputs;
  for (const int value : get(variable, variableRecord.values))
    if (value == noRecord)
      inputs.emplace_back();
    else
      inputs.emplace_back(asInput(PDGEVA(value)));
  return inputs;
}

bool PIGEVL(int record, std::vector<double>& numbers) {
  const std::vector<int> values = valuesOf(record).value();
  std::vector<double> found;
  for (const int value : values)
    if (!numberOf(value, found.emplace_back())) return false;
  if (PIISSP(record)) {
    const std::vector<double> specification = splineSpecification(record);
    found.insert(found.end(), specification.begin(), specification.end());
  }
  numbers = std::move(found);
  return true;
}

Status PIGECS(std::string_view constant, double& number) {
  const int variable = PDFIRE(ModelObject::Variable, constant);
  if (variable == noRecord) return refuseAt(Level::Usual, "Variable", constant, "does not exist.");
  std::vector<double> numbers;
  if (!PIISCV(variable) || !PIGEVL(variable, numbers) || numbers.empty())
    return refuseAt(Level::Usual, constant, "is not a constant variable");
  number = numbers.front();
  return Status::Ok;
}

Status PICHPR(std::string_view name, int input, double number) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord)
    return refuseNow("Cannot change", std::string(name) + ". It does not exist.");
  const auto refuseChange = [&](const auto&... why) {
    line(why...);
    return refuseNow("Cannot change parameter number", input, "in variable", name, "to:", number);
  };
  const std::vector<int> values = get(variable, variableRecord.values);
  if (ISVTIM(variable) || ISVPRB(variable))
    return refuseChange("The variable is of", get(variable, variableRecord.type), "type");
  if (input < 1 || input > static_cast<int>(values.size()))
    return refuseChange("Illegal parameter index:",
                        std::to_string(input) + ". Cannot change parameter value");
  const int value = values[static_cast<std::size_t>(input - 1)];
  if (!isNumber(value)) return refuseChange("The parameter value is not numerical");
  const StoredValue before = PDGEVA(value);
  PDPUVA(value, {.number = number});
  Distribution distribution;
  if (hasFamily(variable) && PIISCS(variable) &&
      PIGECP(variable, distribution, Report::Off) != Status::Ok) {
    PDPUVA(value, before);
    return refuseChange("Unable to calculate computation parameters for the distribution");
  }
  return Status::Ok;
}

// ---- Distributions

Status PIGECP(int variable, Distribution& distribution, Report report) {
  if (!hasFamily(variable)) {
    if (report == Report::Off) return Status::Failed;
    return refuseNow(PDGENA(variable), "is not a distribution or spline.");
  }
  std::vector<double> numbers;
  if (!PIGEVL(variable, numbers)) return Status::Failed;
  int family = 0;
  if (DISNUM(NumberOf::Family, get(variable, variableRecord.reference), family) != Status::Ok)
    return Status::Failed;
  Distribution made;
  if (DISPAR(family, get(variable, variableRecord.inputSequence), numbers, made, report) !=
      Status::Ok)
    return Status::Failed;
  DISATR(made, get(variable, variableRecord.extreme));
  distribution = std::move(made);
  return Status::Ok;
}

Status PIGECP(std::string_view name, Distribution& distribution) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return refuseNow(name, "does not exist.");
  return PIGECP(variable, distribution);
}

bool PIGEFR(std::string_view name, FractileOf given, double at, double& value) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) {
    say(Level::Usual, "Variable", name, "does not exist.");
    return false;
  }
  if (PIISCV(variable)) return PIGECS(name, value) == Status::Ok;

  const HiddenMessages hidden(Hidden::Errors);
  Distribution distribution;
  if (!hasFamily(variable) || PIGECP(variable, distribution, Report::Off) != Status::Ok ||
      distribution.dimension() != 1)
    return false;
  double found = 0;
  const Status status = given == FractileOf::Normal ? DISVTZ(distribution, at, found, Report::Off)
                                                    : DISPTZ(distribution, at, found);
  if (status != Status::Ok) return false;
  value = found;
  return true;
}

}  // namespace korvelt

#include "engine/objects/values.h"

#include <algorithm>

#include "base/messages.h"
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

// The number of a value record; -1: a variable that is no constant gives it, -3: it is undefined.
int numberOf(int value, double& number) {
  if (value == noRecord) return -3;
  const StoredValue stored = PDGEVA(value);
  if (stored.object == noRecord) {
    number = stored.number;
    return 0;
  }
  if (!PIISCV(stored.object)) return -1;
  const std::vector<int> values = get(stored.object, variableRecord.values);
  return values.empty() ? -3 : numberOf(values.front(), number);
}

int refuse(int status, std::string_view name, std::string_view reason, int level) {
  line(name, reason);
  MSGUSE(level);
  return status;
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

int PIGEVL(int record, std::vector<double>& numbers) {
  const std::vector<int> values = valuesOf(record).value();
  std::vector<double> found;
  for (const int value : values)
    if (const int status = numberOf(value, found.emplace_back()); status != 0) return status;
  if (PIISSP(record)) {
    const std::vector<double> specification = splineSpecification(record);
    found.insert(found.end(), specification.begin(), specification.end());
  }
  numbers = std::move(found);
  return 0;
}

int PIGECS(std::string_view constant, double& number) {
  const int variable = PDFIRE(ModelObject::Variable, constant);
  if (variable == noRecord) {
    line("Variable", constant, "does not exist.");
    MSGUSE(-1);
    return -1;
  }
  std::vector<double> numbers;
  if (!PIISCV(variable) || PIGEVL(variable, numbers) != 0 || numbers.empty())
    return refuse(-2, constant, "is not a constant variable", -1);
  number = numbers.front();
  return 0;
}

int PICHPR(std::string_view name, int input, double number) {
  constexpr int impossible = -5, notNumerical = -8, noSuchInput = -9;
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) {
    line("Cannot change", std::string(name) + ". It does not exist.");
    MSGUSE(2);
    return -1;
  }
  const auto refuseChange = [&](int status) {
    line("Cannot change parameter number", input, "in variable", name, "to:", number);
    MSGUSE(2);
    return status;
  };
  const std::vector<int> values = get(variable, variableRecord.values);
  if (ISVTIM(variable) || ISVPRB(variable)) {
    line("The variable is of", get(variable, variableRecord.type), "type");
    return refuseChange(noSuchInput);
  }
  if (input < 1 || input > static_cast<int>(values.size())) {
    line("Illegal parameter index:", std::to_string(input) + ". Cannot change parameter value");
    return refuseChange(noSuchInput);
  }
  const int value = values[static_cast<std::size_t>(input - 1)];
  if (!isNumber(value)) {
    line("The parameter value is not numerical");
    return refuseChange(notNumerical);
  }
  const StoredValue before = PDGEVA(value);
  PDPUVA(value, {.number = number});
  Distribution distribution;
  if (hasFamily(variable) && PIISCS(variable) && PIGECP(variable, distribution, Report::Off) != 0) {
    PDPUVA(value, before);
    line("Unable to calculate computation parameters for the distribution");
    return refuseChange(impossible);
  }
  return 0;
}

// ---- Distributions

int PIGECP(int variable, Distribution& distribution, Report report) {
  if (!hasFamily(variable)) {
    if (report == Report::On) refuse(-1, PDGENA(variable), "is not a distribution or spline.", 2);
    return -1;
  }
  std::vector<double> numbers;
  if (PIGEVL(variable, numbers) != 0) return -2;
  int family = 0;
  if (DISNUM(NumberOf::Family, get(variable, variableRecord.reference), family) != 0) return -3;
  Distribution made;
  if (DISPAR(family, get(variable, variableRecord.inputSequence), numbers, made, report) != 0)
    return -3;
  DISATR(made, get(variable, variableRecord.extreme));
  distribution = std::move(made);
  return 0;
}

int PIGECP(std::string_view name, Distribution& distribution) {
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) return refuse(-1, name, "does not exist.", 2);
  return PIGECP(variable, distribution);
}

int PIGEFR(std::string_view name, FractileOf given, double at, double& value) {
  constexpr int none = 1;
  const int variable = PDFIRE(ModelObject::Variable, name);
  if (variable == noRecord) {
    line("Variable", name, "does not exist.");
    MSGUSE(-1);
    return -1;
  }
  if (PIISCV(variable)) return PIGECS(name, value) == 0 ? 0 : none;

  const HiddenMessages hidden(4);
  Distribution distribution;
  if (!hasFamily(variable) || PIGECP(variable, distribution, Report::Off) != 0 ||
      distribution.dimension() != 1)
    return none;
  double found = 0;
  const int status = given == FractileOf::Normal ? DISVTZ(distribution, at, found, Report::Off)
                                                 : DISPTZ(distribution, at, found);
  if (status > 0) return none;
  value = found;
  return 0;
}

}  // namespace korvelt

#include "app/parameters/definitions.h"

#include <algorithm>

#include "app/parameters/stored_numbers.h"
#include "base/refusal.h"
#include "base/text.h"
#include "database/names.h"

namespace korvelt {
namespace {

// The type of the names of definitions.
constexpr std::string_view nameType = "SDP";

bool allowsAny(int definition, int first, int last) {
  const std::string allowed = get(definition, definitionTable.allowed);
  const int end = std::min<int>(last, allowed.size());
  for (int option = first; option <= end; ++option)
    if (allowed[option - 1] == '+') return true;
  return false;
}
template <class Kind>
bool allowsAny(int definition, Kind first, Kind last) {
  return allowsAny(definition, static_cast<int>(first), static_cast<int>(last));
}

Status changeDefaults(int definition, const Choice& choice) {
  StoredNumbers numbers = storedNumbers(definition, definitionTable.defaults);
  if (choice.enter(definition, "SDPDEF", numbers) != Status::Ok) return Status::Failed;
  put(definition, definitionTable.defaults, numbers);
  return Status::Ok;
}

Status define(std::string_view ownerType, const ParameterDescription& parameter) {
  const int definition = SDPNEW(ownerType, parameter.name);
  if (definition == noRecord) return Status::Failed;
  setSDPTXT(definition, parameter.description);
  if (setSDPDIS(definition, {parameter.family, parameter.bounds, parameter.levels}) != Status::Ok ||
      setSDPDEF(definition, parameter.uncertainty.kind, parameter.uncertainty.number) != Status::Ok)
    return Status::Failed;
  return setSDPFOB(definition, {parameter.optimisation});
}

}  // namespace

std::string definitionName(std::string_view ownerType, std::string_view parameter) {
  constexpr std::size_t longestType = 12, longestParameter = 16;
  std::string name(trimEnd(ownerType.substr(0, longestType)));
  if (!name.empty()) name += '-';
  return name += trimEnd(parameter.substr(0, longestParameter));
}

void SDPTBL() {
  definitionTable.define("SDP, ");
  valueTable.define("SDV, ");
}

Status defineParameters(std::string_view ownerType,
                        std::span<const ParameterDescription> parameters) {
  for (const ParameterDescription& parameter : parameters) {
    if (SDPFND(ownerType, parameter.name) != noRecord || define(ownerType, parameter) == Status::Ok)
      continue;
    return refuse("Cannot create SDP record from", ownerType,
                  std::string(parameter.name) + ", I:", &parameter - parameters.data() + 1);
  }
  return Status::Ok;
}

int SDPNEW(std::string_view ownerType, std::string_view parameter) {
  const int name = DENAME(NameAction::Create, definitionName(ownerType, parameter), nameType);
  if (name == noRecord) return noRecord;
  int definition = noRecord;
  if (DSRECN(definitionTable, definition) != Status::Ok) {
    DENDEL(name);
    return noRecord;
  }
  setDENOWN(name, definition);
  put(definition, definitionTable.ownerType, ownerType, definitionTable.parameter, parameter,
      definitionTable.allowed, std::string(optionCount, '+'), definitionTable.defaults,
      unknownNumbers());
  constexpr UncertaintyLevels usual{.deviation = {2e-6, 1e-5, 5e-5}, .cov = {0.02, 0.1, 0.5}};
  if (setSDPDIS(definition, {.levels = usual}) != Status::Ok ||
      setSDPFOB(definition, {}) != Status::Ok)
    return noRecord;
  return definition;
}

int SDPFND(std::string_view ownerType, std::string_view parameter) {
  return DENOWN(DENAME(NameAction::Find, definitionName(ownerType, parameter), nameType));
}

std::string SDPTXT(int definition, DefinitionText which) {
  switch (which) {
    case DefinitionText::OwnerType:
      return get(definition, definitionTable.ownerType);
    case DefinitionText::Parameter:
      return get(definition, definitionTable.parameter);
    case DefinitionText::Name:
      return DENAME(nameOf(definition)).text;
    case DefinitionText::Description:
      return get(definition, definitionTable.description);
    case DefinitionText::Distribution:
      return get(definition, definitionTable.distribution);
  }
  return {};
}

void setSDPTXT(int definition, std::string_view description) {
  put(definition, definitionTable.description, description);
}

ParameterNumbers SDPDEF(int definition) {
  return parameterNumbers(storedNumbers(definition, definitionTable.defaults));
}
Status setSDPDEF(int definition, double value) { return changeDefaults(definition, Choice(value)); }
Status setSDPDEF(int definition, Uncertainty uncertainty, double number) {
  return changeDefaults(definition, {uncertainty, number});
}
Status setSDPDEF(int definition, SafetyLevel level, double number) {
  return changeDefaults(definition, {level, number});
}

bool SDPVLD(int definition, Uncertainty uncertainty) {
  return allowsAny(definition, uncertainty, uncertainty);
}
bool SDPVLD(int definition, SafetyLevel level) { return allowsAny(definition, level, level); }
bool mayBeUncertain(int definition) {
  return allowsAny(definition, Uncertainty::Low, Uncertainty::Variable);
}
bool mayHaveSafetyLevel(int definition) {
  return allowsAny(definition, SafetyLevel::Factor, SafetyLevel::Fractile);
}

}  // namespace korvelt

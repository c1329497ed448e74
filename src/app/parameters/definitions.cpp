#include "app/parameters/definitions.h"

#include <algorithm>

#include "app/parameters/stored_numbers.h"
#include "base/messages.h"
#include "base/text.h"
#include "database/names.h"
#include "database/tables.h"

namespace korvelt {
namespace {

const Table definitions("SDP");
const Field<std::string> typeField("SDP.TYO"), parameterField("SDP.NMP"),
    descriptionField("SDP.DES"), distributionField("SDP.DIS");

// The type of the names of definitions.
constexpr std::string_view nameType = "SDP";

bool allowsAny(int definition, int first, int last) {
  const std::string allowed = get(definition, allowedOptions);
  const int end = std::min<int>(last, allowed.size());
  for (int option = first; option <= end; ++option)
    if (allowed[option - 1] == '+') return true;
  return false;
}
template <class Kind>
bool allowsAny(int definition, Kind first, Kind last) {
  return allowsAny(definition, static_cast<int>(first), static_cast<int>(last));
}

int changeDefaults(int definition, const Choice& choice) {
  StoredNumbers numbers = storedNumbers(definition, defaultNumbers);
  if (choice.enter(definition, "SDPDEF", numbers) != 0) return 1;
  put(definition, defaultNumbers, numbers);
  return 0;
}

int define(std::string_view ownerType, const ParameterDescription& parameter) {
  const int definition = SDPNEW(ownerType, parameter.name);
  if (definition == noRecord) return 1;
  setSDPTXT(definition, parameter.description);
  if (setSDPDIS(definition, {parameter.family, parameter.bounds, parameter.levels}) != 0 ||
      setSDPDEF(definition, parameter.uncertainty.kind, parameter.uncertainty.number) != 0)
    return 1;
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
  DSTAB("SDP", "Definition of a Stochastic / Deterministic parameter");
  DSFLD("SDP.TYO", kind::text(12), "SDP, Type of the owner of the parameter");
  DSFLD("SDP.NMP", kind::text(16), "SDP, Name of the parameter");
  DSFLD("SDP.DES", kind::text(32), "SDP, Description of the parameter");
  DSFLD("SDP.LMH", kind::reals(6), "SDP, Uncertainty definitions");
  DSFLD("SDP.DIS", kind::text(12), "SDP, Name of the distribution");
  DSFLD("SDP.LIM", kind::reals(3), "SDP, Bounds of the distribution");
  DSFLD("SDP.VLD", kind::text(optionCount), "SDP, Validity of specifications");
  DSFLD("SDP.DEF", kind::reals(9), "SDP, Default values");
  DSFLD("SDP.FOB", kind::reals(4), "SDP, Optimisation bounds");

  DSTAB("SDV", "Value of a Stochastic / Deterministic parameter");
  DSFLD("SDV.VAL", kind::reals(9), "SDV, parameter values");
  DSFLD("SDV.VAS", kind::integer, "SDV, Random variable, from STOCHASTIC description");
  DSFLD("SDV.OWN", kind::text(8), "SDV, Name of the owner record");
  DSFLD("SDV.SDP", kind::integer, "SDV, definition record");
}

int defineParameters(std::string_view ownerType, std::span<const ParameterDescription> parameters) {
  for (const ParameterDescription& parameter : parameters) {
    if (SDPFND(ownerType, parameter.name) != noRecord || define(ownerType, parameter) == 0)
      continue;
    line("Cannot create SDP record from", ownerType,
         std::string(parameter.name) + ", I:", &parameter - parameters.data() + 1);
    return 1;
  }
  return 0;
}

int SDPNEW(std::string_view ownerType, std::string_view parameter) {
  const int name = DENAME(NameAction::Create, definitionName(ownerType, parameter), nameType);
  if (name == noRecord) return noRecord;
  int definition = noRecord;
  if (DSRECN(definitions, definition) != 0) {
    DENDEL(name);
    return noRecord;
  }
  setDENOWN(name, definition);
  put(definition, typeField, ownerType, parameterField, parameter, allowedOptions,
      std::string(optionCount, '+'), defaultNumbers, unknownNumbers());
  constexpr UncertaintyLevels usual{.deviation = {2e-6, 1e-5, 5e-5}, .cov = {0.02, 0.1, 0.5}};
  if (setSDPDIS(definition, {.levels = usual}) != 0 || setSDPFOB(definition, {}) != 0)
    return noRecord;
  return definition;
}

int SDPFND(std::string_view ownerType, std::string_view parameter) {
  return DENOWN(DENAME(NameAction::Find, definitionName(ownerType, parameter), nameType));
}

std::string SDPTXT(int definition, DefinitionText which) {
  switch (which) {
    case DefinitionText::OwnerType:
      return get(definition, typeField);
    case DefinitionText::Parameter:
      return get(definition, parameterField);
    case DefinitionText::Name:
      return DENAME(nameOf(definition)).text;
    case DefinitionText::Description:
      return get(definition, descriptionField);
    case DefinitionText::Distribution:
      return get(definition, distributionField);
  }
  return {};
}

void setSDPTXT(int definition, std::string_view description) {
  put(definition, descriptionField, description);
}

ParameterNumbers SDPDEF(int definition) {
  return parameterNumbers(storedNumbers(definition, defaultNumbers));
}
int setSDPDEF(int definition, double value) { return changeDefaults(definition, Choice(value)); }
int setSDPDEF(int definition, Uncertainty uncertainty, double number) {
  return changeDefaults(definition, {uncertainty, number});
}
int setSDPDEF(int definition, SafetyLevel level, double number) {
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

// Values as lists, dialogs and reports show them.
#include <cmath>

#include "app/parameters/definitions.h"
#include "app/parameters/stored_numbers.h"
#include "app/parameters/values.h"
#include "base/numbers.h"
#include "base/text.h"
#include "engine/basis/finding.h"
#include "engine/objects/values.h"

namespace korvelt {
namespace {

std::string nameOfValue(int value) {
  const int definition = definitionOf(value);
  std::string owner = get(value, valueTable.owner);
  if (owner.empty()) owner = SDPTXT(definition, DefinitionText::OwnerType);
  return definitionName(owner, SDPTXT(definition, DefinitionText::Parameter));
}

std::string labelOfAssigned(int value) {
  const int variable = assignedVariable(value), coordinate = SDVVAL(value).coordinate;
  if (variable == noRecord) return "";
  return PIGEVC(InputValue(PDGENA(variable), coordinate > 0 ? coordinate : InputValue::whole));
}

std::string uncertaintyOf(int value) {
  const ParameterNumbers numbers = SDVVAL(value);
  switch (numbers.uncertainty) {
    case Uncertainty::Deviation:
      return "Stdv " + CSDBLT(numbers.deviation);
    case Uncertainty::Cov:
      return "CoV " + CSDBLT(numbers.cov);
    case Uncertainty::Variable: {
      const int variable = assignedVariable(value);
      return variable == noRecord ? "deleted variable" : PDGENA(variable);
    }
    default:
      return CSEDIT(optionName(numbers.uncertainty), Edit::Initial);
  }
}

// A factor of 1 and a margin of 0 are no safety level.
std::string safetyOf(const ParameterNumbers& numbers) {
  const auto differs = [](double number, double from) { return std::abs(number - from) > 0x1p-23; };
  switch (numbers.safetyLevel) {
    case SafetyLevel::Factor:
      return differs(numbers.factor, 1) ? " (Factor " + CSDBLT(numbers.factor) + ")" : "";
    case SafetyLevel::Margin:
      return differs(numbers.margin, 0) ? " (Margin " + CSDBLT(numbers.margin) + ")" : "";
    case SafetyLevel::Fractile:
      return " (Fractile at " + CSDBLT(numbers.fractile) + ")";
  }
  return "";
}

}  // namespace

std::string SDVTXT(int value, ValueText which) {
  if (!DSRECX(value, valueTable)) return "";
  switch (which) {
    case ValueText::Name:
      return nameOfValue(value);
    case ValueText::Description:
      return SDPTXT(definitionOf(value), DefinitionText::Description);
    case ValueText::Owner:
      return get(value, valueTable.owner);
    case ValueText::EngineVariable:
      return PDGENA(get(value, valueTable.engineVariable));
    case ValueText::AssignedVariable:
      return labelOfAssigned(value);
    case ValueText::Uncertainty:
      return uncertaintyOf(value);
    case ValueText::SafetyLevel: {
      const ParameterNumbers numbers = SDVVAL(value);
      return CSDBLT(numbers.value) + safetyOf(numbers);
    }
  }
  return "";
}

}  // namespace korvelt

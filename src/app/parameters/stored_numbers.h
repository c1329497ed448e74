// Definitions and values as they lie in the model. Their numbers are an array of reals, in which
// choices are numbers as well. For the routines of this folder.
#pragma once

#include <array>
#include <span>
#include <string_view>

#include "app/parameters/numbers.h"
#include "base/status.h"
#include "database/fields.h"
#include "database/relations.h"

namespace korvelt {

inline constexpr int optionCount = 11;  // uncertainties and safety levels

inline constinit const struct ParameterDefinitionFields : TableDefinition {
  Field<std::string> ownerType{*this, "TYO", kind::text(12), "Type of the owner of the parameter"};
  Field<std::string> parameter{*this, "NMP", kind::text(16), "Name of the parameter"};
  Field<std::string> description{*this, "DES", kind::text(32), "Description of the parameter"};
  Field<float[]> levels{*this, "LMH", kind::reals(6), "Uncertainty definitions"};
  Field<std::string> distribution{*this, "DIS", kind::text(12), "Name of the distribution"};
  Field<float[]> bounds{*this, "LIM", kind::reals(3), "Bounds of the distribution"};
  // A "+" in the place of each option that is allowed, by number.
  Field<std::string> allowed{*this, "VLD", kind::text(optionCount), "Validity of specifications"};
  Field<float[]> defaults{*this, "DEF", kind::reals(9), "Default values"};
  Field<float[]> optimisation{*this, "FOB", kind::reals(4), "Optimisation bounds"};
} definitionTable{{"SDP", "Definition of a Stochastic / Deterministic parameter"}};

inline constinit const struct ParameterValueFields : TableDefinition {
  Field<float[]> numbers{*this, "VAL", kind::reals(9), "parameter values"};
  Field<int> engineVariable{*this, "VAS", "Random variable, from STOCHASTIC description"};
  Field<std::string> owner{*this, "OWN", kind::text(8), "Name of the owner record"};
  Field<int> definition{*this, "SDP", "definition record"};
} valueTable{{"SDV", "Value of a Stochastic / Deterministic parameter"}};

using StoredNumbers = std::array<float, 9>;
StoredNumbers storedNumbers(int record, const Field<float[]>& field);

// What a new definition gives its values: nothing is known but that they are certain.
StoredNumbers unknownNumbers();

ParameterNumbers parameterNumbers(const StoredNumbers& numbers);

// Numbers for a value that a variable of the person's own stands for.
StoredNumbers withVariable(StoredNumbers numbers, int coordinate);

// From a value to the variable that a person has assigned to it; the latter is noRecord when there
// is none.
Relation assignment(int value);

// Gives a value other numbers, and a variable of the person's own that stands for it, or none. The
// engine's variable follows. Failed after a message when it can't; all is as before then.
Status changeValue(int value, const StoredNumbers& numbers, int variable);

// A choice for the value of a definition: the number alone, or an uncertainty or a safety level
// with its number.
class Choice {
 public:
  explicit Choice(double value) : number_(static_cast<float>(value)) {}
  Choice(Uncertainty uncertainty, double number)
      : option_(static_cast<int>(uncertainty)), number_(static_cast<float>(number)) {}
  Choice(SafetyLevel level, double number)
      : option_(static_cast<int>(level)), number_(static_cast<float>(number)) {}

  // Enters the choice into `numbers`. Failed when the definition doesn't allow it, or not this
  // number; shows a message of `routine` then.
  Status enter(int definition, std::string_view routine, StoredNumbers& numbers) const;

 private:
  Status refuse(int definition, std::string_view routine) const;

  int option_ = 0;
  float number_;
};

}  // namespace korvelt

// The numbers of definitions and values as they lie in the model: an array of reals, in which
// choices are numbers as well. For the routines of this folder.
#pragma once

#include <array>
#include <span>
#include <string_view>

#include "app/parameters/numbers.h"
#include "database/fields.h"
#include "database/relations.h"

namespace korvelt {

inline const Field<float[]> defaultNumbers("SDP.DEF"), valueNumbers("SDV.VAL");

// Which uncertainties and safety levels a definition allows: a "+" in the place of each, by number.
inline const Field<std::string> allowedOptions("SDP.VLD");
inline constexpr int optionCount = 11;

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

// A choice for the value of a definition: the number alone, or an uncertainty or a safety level
// with its number.
class Choice {
 public:
  explicit Choice(double value) : number_(static_cast<float>(value)) {}
  Choice(Uncertainty uncertainty, double number)
      : option_(static_cast<int>(uncertainty)), number_(static_cast<float>(number)) {}
  Choice(SafetyLevel level, double number)
      : option_(static_cast<int>(level)), number_(static_cast<float>(number)) {}

  // Enters the choice into `numbers`. 1 when the definition doesn't allow it, or not this number;
  // shows a message of `routine` then.
  [[nodiscard]] int enter(int definition, std::string_view routine, StoredNumbers& numbers) const;

 private:
  int refuse(int definition, std::string_view routine) const;

  int option_ = 0;
  float number_;
};

}  // namespace korvelt

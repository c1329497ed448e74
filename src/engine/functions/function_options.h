// The options of functions in the model. A function of a sub-library has a set of its own; each
// variable on it, and each response surface, gets a copy when it is made.
#pragma once

#include <string_view>
#include <variant>

#include "engine/basis/finding.h"
#include "engine/functions/function.h"

namespace korvelt {

// Sets one option of a function or of a variable on it, by name; the value of a menu is the name of
// an entry. Fails where the option does not exist, the value is none of its kind, or the function
// cannot be with it; then it is as before.
//
//   PIASFO(ModelObject::Function, "KRV-SNLife", "Owner-Record", point)
using OptionValue = std::variant<int, double, std::string_view>;
Status PIASFO(ModelObject owner, std::string_view name, std::string_view option,
              const OptionValue& value);

// The values of all options of a function, a function variable or a response surface.
Status PIGEFO(int ownerRecord, FunctionOptions& options);

// Gives a variable on a library function all its options at once. Fails when they are none for this
// function, or without room.
Status setPIGEFO(int variable, int function, const FunctionOptions& options);

// Whether these are values for such options.
bool optionsFit(const FunctionOptions& options, const std::vector<FunctionOptionRule>& rules);

// Gives an owner its options: a function the defaults, a variable or a response surface those that
// the function has. Fails without room.
Status PDCRFO(int ownerRecord, int functionRecord);

// Takes them away.
void PDDEFO(int ownerRecord);

// Checks the sub-libraries and brings their records up to date; at every opening of a model.
// Failed: the model has no room for some of them, and can be used without; Error: the library has
// faults, which messages name, and no model can be opened.
Status PILDFL();

}  // namespace korvelt

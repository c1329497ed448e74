// The options of functions in the model. A function of a sub-library has a set of its own; each
// variable on it, and each response surface, gets a copy when it is made.
#pragma once

#include <string_view>
#include <variant>

#include "engine/basis/finding.h"
#include "engine/functions/function.h"

namespace korvelt {

// Sets one option of a function or of a variable on it, by name; the value of a menu is the name of
// an entry. Returns 0, or a status after a message: the option does not exist, the value is none of
// its kind, or the function cannot be with it; then it is as before.
//
//   PIASFO(ModelObject::Function, "KRV-SNLife", "Owner-Record", point)
using OptionValue = std::variant<int, double, std::string_view>;
[[nodiscard]] int PIASFO(ModelObject owner, std::string_view name, std::string_view option,
                         const OptionValue& value);

// The values of all options of a function, a function variable or a response surface.
[[nodiscard]] int PIGEFO(int ownerRecord, FunctionOptions& options);

// Gives a variable on a library function all its options at once. 0; -1 after a message when they
// are none for this function, -2 without room.
[[nodiscard]] int setPIGEFO(int variable, int function, const FunctionOptions& options);

// Whether these are values for such options.
bool optionsFit(const FunctionOptions& options, const std::vector<FunctionOptionRule>& rules);

inline constexpr int functionsWithoutRoom = -2;

// Gives an owner its options: a function the defaults, a variable or a response surface those that
// the function has. 0, or functionsWithoutRoom.
[[nodiscard]] int PDCRFO(int ownerRecord, int functionRecord);

// Takes them away.
void PDDEFO(int ownerRecord);

// Checks the sub-libraries and brings their records up to date; at every opening of a model.
// Returns 0, functionsWithoutRoom when the model lacks some of them now, or a status that refuses
// the model after messages that name all faults.
[[nodiscard]] int PILDFL();

}  // namespace korvelt

// Expressions in typed lines: "$ 2*pi*r $" computes a number and puts it in the place of the text.
// "x = 3" keeps a value for later; variables last for the run, and "default" is the number that ":"
// would enter there. "? x" shows a value, and a text in double quotes is read as if it was typed.
//
//   line/commands.cpp -> QuProgRun -> QuTokenQueue   the result is the next token
// Code: expressions.cpp (language), symbols.cpp (names), functions.cpp (built-in functions)
#pragma once

#include <string_view>

namespace korvelt {

// Runs the text between two "$" signs. False after an error, which has been reported.
[[nodiscard]] bool QuProgRun(std::string_view text);

// Gives a variable a value; constants and functions of that name stay what they are.
void QuTtySymSetVar(std::string_view name, double value);
void forgetVariable(std::string_view name);

// Adds a list of names to the pending message, for the HELP menu.
enum class SymbolKind { Constants, Functions, Procedures, Variables };
void QuTtySymHelp(SymbolKind kind);

}  // namespace korvelt

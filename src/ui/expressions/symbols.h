// The names that expressions know. Case is ignored. Code: symbols.cpp
#pragma once

#include <string>
#include <string_view>

#include "ui/expressions/functions.h"

namespace korvelt {

struct Symbol {
  enum class Type { Undefined, Variable, Constant, Function, Procedure };
  Type type = Type::Undefined;
  double value = 0;                  // of a variable or constant
  const BuiltIn* routine = nullptr;  // of a function or procedure
};

Symbol findSymbol(std::string_view name);

// A value as "show" writes it.
std::string shownValue(double value);

// The line that "show" gives: "x = 3 is a variable".
std::string describeSymbol(std::string_view name);

}  // namespace korvelt

// The functions and procedures that expressions can call. Code: functions.cpp
#pragma once

#include <span>
#include <string_view>

namespace korvelt {

using Arguments = std::span<const double>;

struct BuiltIn {
  std::string_view name;
  std::string_view description;
  std::size_t fewest;  // arguments
  std::size_t most;
  double (*value)(Arguments);
  bool (*accepts)(Arguments) = nullptr;  // whether the values are in the domain; none: all are
};

std::span<const BuiltIn> builtInFunctions();
// They do something and have no value.
std::span<const BuiltIn> builtInProcedures();

}  // namespace korvelt

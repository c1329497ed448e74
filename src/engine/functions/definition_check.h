#pragma once

#include <cstddef>
#include <string>

#include "engine/functions/definition.h"

namespace korvelt {

// How many functions may call one another in a row.
inline constexpr std::size_t deepestCall = 20;

// Checks the counts and indices of one definition; those before it have been checked. Failed: a
// message names the function.
Status checkDefinition(const FunctionDefinitions& functions, std::size_t index);

// Two of its messages, which return Failed. `what` is "arguments" or "coordinates".
Status wrongCount(const std::string& function, const char* what, int given, int required);
Status tooDeep(const std::string& function);

}  // namespace korvelt

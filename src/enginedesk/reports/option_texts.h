// Options of functions as people read them.
#pragma once

#include <string>

#include "engine/functions/function.h"

namespace korvelt {

// Of a menu the chosen entry.
std::string textOf(const FunctionOption& option, const FunctionOptionRule& rule);

}  // namespace korvelt

// Options of functions as reports write them.
#pragma once

#include <string>

#include "engine/functions/function.h"

namespace korvelt {

std::string textOf(const FunctionOption& option);

}  // namespace korvelt

#pragma once

#include <span>

#include "base/status.h"

namespace korvelt {

// Numbers that a routine reads; containers and parts of them can be passed as they stand.
using Numbers = std::span<const double>;

// How results and samples keep a number that does not exist. Everywhere else std::optional says so.
inline constexpr double undefinedNumber = -738530410000.0;

}  // namespace korvelt

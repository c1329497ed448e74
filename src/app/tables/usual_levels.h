#pragma once

#include "app/parameters/definitions.h"

namespace korvelt {

// What low, medium and high uncertainty are for most parameters.
inline constexpr UncertaintyLevels usualLevels{.deviation = {}, .cov = {0.05, 0.1, 0.2}};

// A lower bound of searches for parameters that must be positive.
inline constexpr Bounds aboveZero{.lower = 1e-10, .upper = {}};

}  // namespace korvelt

// Angles are radians inside the program, and degrees where people read or type them.
#pragma once

#include <numbers>

namespace korvelt {

inline constexpr double degree = std::numbers::pi / 180;  // 30 * degree is an angle in radians
inline constexpr double degreesPerRadian = 180 / std::numbers::pi;

}  // namespace korvelt

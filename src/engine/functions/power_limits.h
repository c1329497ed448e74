#pragma once

namespace korvelt {

// Functions of the library refuse to compute exp(x) beyond this x, which leaves room for a factor
// of 1000: ln(0.001 * the largest double).
inline constexpr double largestExponent = 702.8749576144019;

}  // namespace korvelt

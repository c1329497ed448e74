// Small powers, for formulas that would be hard to read without them.
#pragma once

namespace korvelt {

constexpr double square(double x) { return x * x; }
constexpr double cube(double x) { return x * x * x; }

}  // namespace korvelt

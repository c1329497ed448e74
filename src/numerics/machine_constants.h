// The constants of the machine on which the program's tolerances and overflow bounds rest. They are
// fixed tables: results must not depend on where the program runs.
#pragma once

#include "base/banners.h"

namespace korvelt {

inline constexpr Banner numericsBanner{"NALIB", "", "5.4-06", "", "", " 6-OCT-2010"};

// i = 1 to 16: units of standard input (1), output (2), punch (3) and errors (4), bits (5) and
// characters (6) of an integer, its base (7), digits (8) and largest value (9), base of real
// numbers (10), then digits, smallest and largest exponent in single (11 to 13) and double
// precision (14 to 16). Any other index ends the program.
int I1MACH(int i);

// 1 smallest and 2 largest magnitude, 3 smallest and 4 largest relative spacing, 5 log10 of 2. Any
// other index gives NaN.
float R1MACH(int i);
double D1MACH(int i);

}  // namespace korvelt

// Finds where a function of one variable is zero.
#pragma once

#include "base/function_ref.h"

namespace korvelt {

// The zero of f between a and b, to within `tolerance` and rounding. f(a) and f(b) must have
// opposite signs, or one of them be 0; otherwise the result means nothing.
double BRZERO(double a, double b, FunctionRef<double(double)> f, double tolerance);

// The same where f(a) and f(b) are known already. The last value that is asked for lies within the
// tolerance of the zero.
double YZEROR(double a, double fa, double b, double fb, FunctionRef<double(double)> f,
              double tolerance);

}  // namespace korvelt

// Probabilities as natural logarithms, where the methods need a finite answer for any argument.
#pragma once

#include "distributions/standard_normal.h"
#include "numerics/constants.h"

namespace korvelt {

// ln Phi(x). Where even the logarithm is beyond the numbers it is -guard::huge / 2.
inline double YLNPHI(double x) { return x < -guard::sqrtHuge ? -guard::huge / 2 : DISLNP(x); }

// The same by a polynomial (Abramowitz and Stegun 26.2.17): fast, and right to 1e-7 of Phi in the
// middle. Far out it errs by some per cent of Phi.
double YLNPHA(double x);

}  // namespace korvelt

// Special functions for formulas that users write: a bad argument is told by the status, so that
// the formula's own message can name it. The value is set in any case, to 0 where there is none.
#pragma once

namespace korvelt {

// Gamma(x). 1: x too large; 2: x is 0 or a negative integer; 4: the value is right, but only to
// half its digits, because x is so close to a negative integer.
int DGAMFL(double x, double& value);

// ln |Gamma(x)|. 1: x too large; 2: x is 0 or a negative integer; 3: as 4 above.
int DLNGFL(double x, double& value);

// Digamma. 2: x is 0 or a negative integer; 3: as 4 above.
int DPSIFL(double x, double& value);

// Error function and its complement, which have no bad arguments.
double DERFFL(double x);
double DERCFL(double x);

}  // namespace korvelt

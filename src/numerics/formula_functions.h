// Special functions for formulas that users write: a bad argument is told by the status, so that
// the formula's own message can name it. The value is set in any case, to 0 where there is none.
// Statuses:
//    0  done
//    1  x too large
//    2  x is 0 or a negative integer
//    3  (DGAMFL: 4) the value is right, but only to half its digits, because x is so close to a
//       negative integer
#pragma once

namespace korvelt {

// Gamma(x), ln |Gamma(x)| and digamma.
int DGAMFL(double x, double& value);
int DLNGFL(double x, double& value);
int DPSIFL(double x, double& value);

// Error function and its complement, which have no bad arguments.
double DERFFL(double x);
double DERCFL(double x);

}  // namespace korvelt

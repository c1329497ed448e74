// Incomplete beta functions.
#pragma once

#include "numerics/log_tails.h"

namespace korvelt {

// The regularised functions I_x(a, b) (lower) and 1 - I_x(a, b) (upper) for a, b > 0: the
// probability that a beta variable with these shapes is at most, or more than, x. `complement` is
// 1 - x, given apart so that it has all its digits when x is close to 1.
LogTails logIncompleteBeta(double x, double complement, double a, double b);
// The same where logBinomialMass(a, b, x, complement) is known, which is half of the work.
LogTails logIncompleteBeta(double x, double complement, double a, double b, double logMass);

// I_x(a, b), or NaN for an argument outside the domain.
double DBETAI(double x, double a, double b);

// ln I_x(a, b); 1, which no logarithm of a probability is, where there is none: outside the domain
// and where I is 0.
double DBETIN(double x, double a, double b);

}  // namespace korvelt

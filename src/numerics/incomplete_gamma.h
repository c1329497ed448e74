// Incomplete gamma functions.
#pragma once

#include "numerics/log_tails.h"

namespace korvelt {

// The regularised functions P(a, x) (lower) and Q(a, x) = 1 - P (upper) for a > 0, x >= 0: the
// probability that a gamma variable with shape a is at most, or more than, x.
LogTails logIncompleteGamma(double a, double x);
// The same where logPoissonMass(a, x) is known already.
LogTails logIncompleteGamma(double a, double x, double logMass);

// The integrals of t^(a-1) exp(-t) below and above x, divided by x^a exp(-x), for those who know
// that factor already. The first takes few steps for x up to a few above a, the second for larger
// x.
double scaledLowerGamma(double a, double x);
double scaledUpperGamma(double a, double x);

// The integral of t^(a-1) exp(-t) from 0 to x, for a > 0.
double DGAMI(double a, double x);

// The same integral from x to infinity. For x > 0 the exponent a may also be 0 or negative.
double DGAMIC(double a, double x);

// Tricomi's function x^(-a) DGAMI(a, x) / Gamma(a), continued to every a.
double DGAMIT(double a, double x);

}  // namespace korvelt

// Logarithms of the Poisson and binomial masses for any real counts, with all digits also where
// counts and means are in the millions. The gamma and beta densities are the same functions.
#pragma once

namespace korvelt {

// ln [mean^count exp(-mean) / Gamma(count + 1)], for count >= 0 and mean > 0.
//
// The density of a gamma variable with shape a at x is this with count a, mean x, times a / x.
double logPoissonMass(double count, double mean);

// ln [Gamma(a + b + 1) / (Gamma(a + 1) Gamma(b + 1)) p^a q^b]: `a` successes and `b` failures. q is
// 1 - p, given apart so that both have all their digits.
//
// The density of a beta variable with shapes a, b at p is this times a b / ((a + b) p q).
double logBinomialMass(double a, double b, double p, double q);

}  // namespace korvelt

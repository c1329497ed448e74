// Gamma, beta, psi and error functions and their relatives. An argument outside a function's domain
// gives NaN, a result too large infinity; both are recorded (error_record.h), and nothing stops.
#pragma once

namespace korvelt {

// Whether the gamma function has a pole at x (0 and the negative integers), and whether x is so
// close to a negative one that rounding x alone costs the function half its digits.
bool isGammaPole(double x);
bool isBesideGammaPole(double x);

// Gamma(x). 0 where it underflows.
double DGAMMA(double x);

// 1 / Gamma(x), which is 0 at 0 and at the negative integers.
double DGAMR(double x);

// ln |Gamma(x)|, and the same with the sign of Gamma(x), 1 or -1.
double DLNGAM(double x);
void DLGAMS(double x, double& logarithm, double& sign);

// ln Gamma(1 + a) / a, also at 0, where it is minus Euler's constant.
double logGammaSlope(double a);

// ln(a Beta(a, b)) / a for positive a and b, also for a close to 0.
double logBetaSlope(double a, double b);

// ln Gamma(x) - ((x - 0.5) ln x - x + ln sqrt(2 pi)) for x >= 10: what Stirling's formula leaves.
double D9LGMC(double x);

// Digamma: the derivative of ln Gamma(x).
double DPSI(double x);

// (exp(x) - 1) / x, which is 1 at 0.
double DEXPRL(double x);

// ln(1 + x), accurate near 0.
double DLNREL(double x);

// ln(1 + x) - x, accurate near 0.
double logRemainder(double x);

double DERF(double x);
// 1 - DERF(x). Never 0: where it underflows, the smallest normal double.
double DERFC(double x);

// Cotangent of x in radians.
double DCOT(double x);

// Beta(a, b) and its logarithm, for positive a and b. Where Beta underflows, DBETA is -1.
double DBETA(double a, double b);
double DLBETA(double a, double b);

}  // namespace korvelt

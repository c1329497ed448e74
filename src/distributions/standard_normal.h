// The standard normal distribution, and the way this program carries small probabilities: as their
// natural logarithm, so that a failure probability of 1e-300 is an ordinary value.
//
// phi(z) is the density, Phi(z) the distribution function.
#pragma once

#include <cmath>

#include "base/status.h"
#include "numerics/constants.h"

namespace korvelt {

// What a density routine is asked for. "Lower" is the distribution function F, "upper" is 1 - F;
// each is computed by its own formula, so that the smaller one keeps its digits.
enum class DensityMode {
  Density = 1,
  Lower,
  Upper,
  DensityAndLower,
  DensityAndUpper,
  LogDensity,
  DensityAndLogLower,  // the gamma and chi-square families only
  DensityAndLogUpper   // the gamma and chi-square families only
};

constexpr bool wantsDensity(DensityMode mode) {
  return mode != DensityMode::Lower && mode != DensityMode::Upper;
}
constexpr bool wantsProbability(DensityMode mode) {
  return mode != DensityMode::Density && mode != DensityMode::LogDensity;
}
constexpr bool wantsLower(DensityMode mode) {
  return mode == DensityMode::Lower || mode == DensityMode::DensityAndLower;
}
constexpr bool wantsUpper(DensityMode mode) {
  return mode == DensityMode::Upper || mode == DensityMode::DensityAndUpper;
}

// What the mode does not ask for stays as it was.
struct DensityResult {
  double density = 0;
  double probability = 0;
};

// Density and distribution function at `z`. Fails where the density underflows or the tail is
// beyond the smallest double, and the result holds the limit.
Status DISNOR(DensityMode mode, double z, DensityResult& result);

// phi(z) and ln phi(z)
inline double logNormalDensity(double z) { return -0.5 * z * z - logSqrt2Pi; }
inline double normalDensity(double z) { return inverseSqrt2Pi * std::exp(-0.5 * z * z); }

// Phi(z), where it matters only as a number between 0 and 1. Small tails go through DISLNP.
double normalProbability(double z);

// ln Phi(z), right to the last digits in both tails.
double DISLNP(double z);

// The z with ln Phi(z) = `logProbability`. From about -1e-292 upwards the probability counts as 1
// as nearly as a double can tell, and z is 36.56.
double DISLNI(double logProbability);

// phi(z) / Phi(z), finite far into the lower tail.
double DISMRT(double z);

// ln(-ln Phi(z)): the double logarithm on which the Weibull and Gumbel families are straight lines.
double DISLLP(double z);

// 0 and 1 have none that is finite.
constexpr bool hasFractile(double probability) { return probability > 0 && probability < 1; }

// The z with Phi(z) = `probability`, if it has one.
Status DISNIP(double probability, double& z);

// The z with Phi(z) = 0.5 + `offset`, which keeps all its digits next to 0; |offset| <= 0.425.
double fractileAroundMedian(double offset);

// ln |signA exp(a) + signB exp(b)| without overflow; `sign` is the sign of the sum (0: they cancel,
// and the result is 0). The signs are 1 or -1.
double DISLSE(double a, double b, double signA, double signB, double& sign);

}  // namespace korvelt

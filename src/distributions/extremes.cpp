#include "distributions/extremes.h"

#include <cmath>

#include "distributions/standard_normal.h"

namespace korvelt {

namespace {

// Above this z the upper tail q is so small that (1 - q)^n is 1 - n q to all digits.
constexpr double linearFrom = 12;

// Both for the largest of n values.

double plainOfLargest(double n, double z) {
  if (z > linearFrom) return -DISLNI(DISLNP(-z) - std::log(n));
  return DISLNI(DISLNP(z) / n);
}

double largestOfPlain(double n, double plain) {
  if (plain > linearFrom) return -DISLNI(DISLNP(-plain) + std::log(n));
  return DISLNI(DISLNP(plain) * n);
}

}  // namespace

double plainFractileOfExtreme(int extreme, double z) {
  const double n = std::abs(static_cast<double>(extreme));
  return extreme > 0 ? plainOfLargest(n, z) : -plainOfLargest(n, -z);
}

double extremeFractile(int extreme, double plain) {
  if (!isExtreme(extreme)) return plain;
  const double n = std::abs(static_cast<double>(extreme));
  return extreme > 0 ? largestOfPlain(n, plain) : -largestOfPlain(n, -plain);
}

double plainFractileSlope(int extreme, double z, double plain) {
  if (!isExtreme(extreme)) return 1;
  const double n = std::abs(static_cast<double>(extreme));
  const double side = extreme > 0 ? 1 : -1;
  // phi(z) / Phi(z) over n phi(plain) / Phi(plain)
  return std::exp(0.5 * (plain - z) * (plain + z) + DISLNP(side * plain) - DISLNP(side * z)) / n;
}

}  // namespace korvelt

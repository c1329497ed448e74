// Vector arithmetic. To copy, fill or exchange vectors use std::copy, std::fill, std::swap_ranges.
//
// Two vectors of one call have the same length. An empty vector has norm, sum and product 0.
#pragma once

#include <cassert>
#include <cmath>
#include <span>

namespace korvelt {

// The sum of x[i] * y[i].
inline double DDOT(std::span<const double> x, std::span<const double> y) {
  assert(x.size() == y.size());
  // Four sums that don't wait for one another.
  double sum[4] = {0, 0, 0, 0};
  std::size_t i = 0;
  for (; i + 4 <= x.size(); i += 4)
    for (std::size_t k = 0; k < 4; ++k) sum[k] += x[i + k] * y[i + k];
  for (; i < x.size(); ++i) sum[0] += x[i] * y[i];
  return (sum[0] + sum[1]) + (sum[2] + sum[3]);
}

// y += a * x. A factor of 0 leaves y as it is, whatever x holds.
inline void DAXPY(double a, std::span<const double> x, std::span<double> y) {
  assert(x.size() == y.size());
  if (a == 0) return;
  for (std::size_t i = 0; i < x.size(); ++i) y[i] += a * x[i];
}

// x *= a. A factor of 0 clears x, infinities and NaN included; a factor of 1 leaves it alone.
template <typename Number>
void scale(Number a, std::span<Number> x) {
  if (a == 1) return;
  // A difference, so that 0 doesn't become -0.
  for (Number& value : x) value = a == 0 ? 0 : a == -1 ? 0 - value : a * value;
}
inline void DSCAL(double a, std::span<double> x) { scale(a, x); }
inline void SSCAL(float a, std::span<float> x) { scale(a, x); }

// The Euclidean norm, without overflow or underflow on the way.
double DNRM2(std::span<const double> x);

// The sum of the absolute values.
inline double DASUM(std::span<const double> x) {
  double sum = 0;
  for (double value : x) sum += std::abs(value);
  return sum;
}

// The place (from 0) of the first element of largest magnitude; -1 for an empty vector.
inline int IDAMAX(std::span<const double> x) {
  if (x.empty()) return -1;
  std::size_t largest = 0;
  for (std::size_t i = 1; i < x.size(); ++i)
    if (std::abs(x[i]) > std::abs(x[largest])) largest = i;
  return static_cast<int>(largest);
}

}  // namespace korvelt

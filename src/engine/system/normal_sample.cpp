#include "engine/system/normal_sample.h"

#include <cmath>

#include "engine/basis/random_stream.h"
#include "numerics/vectors.h"

namespace korvelt {

NormalSample::NormalSample(const Matrix& correlations)
    : correlations_(correlations), points_(correlations.columns(), 2000) {
  const int n = correlations.columns();
  // Column i holds what variable i takes from each independent deviate (Cholesky).
  Matrix factor(n, n);
  for (int i = 0; i < n; ++i) {
    const std::span<double> own = factor.column(i);
    for (int k = 0; k < i; ++k) {
      const double left = correlations(i, k) - DDOT(own.first(k), factor.column(k).first(k));
      own[k] = factor(k, k) > 0 ? left / factor(k, k) : 0;
    }
    const double variance = 1 - DDOT(own.first(i), own.first(i));
    own[i] = variance > 1e-10 ? std::sqrt(variance) : 0;
  }
  RandomStream random;
  std::vector<double> deviates(n);
  for (int point = 0; point < points_.columns(); ++point) {
    for (double& deviate : deviates) deviate = random.RNDNOR();
    for (int i = 0; i < n; ++i) points_(i, point) = DDOT(factor.column(i), deviates);
  }
}

// The others move as far as their regression on the two tells.
double NormalSample::partBelow(Numbers bounds, int a, int b) const {
  const std::span<const double> withA = correlations_.column(a), withB = correlations_.column(b);
  const double r = correlations_(a, b), variance = (1 - r) * (1 + r);
  int below = 0;
  for (int point = 0; point < points_.columns(); ++point) {
    const std::span<const double> values = points_.column(point);
    const double missA = bounds[a] - values[a], missB = bounds[b] - values[b];
    const double byA = (missA - r * missB) / variance, byB = (missB - r * missA) / variance;
    int i = 0, n = static_cast<int>(bounds.size());
    while (i < n && (i == a || i == b || values[i] + byA * withA[i] + byB * withB[i] <= bounds[i]))
      ++i;
    below += i == n;
  }
  return static_cast<double>(below) / points_.columns();
}

}  // namespace korvelt

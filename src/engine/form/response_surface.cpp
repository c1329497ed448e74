#include "engine/form/response_surface.h"

#include <cmath>

#include "numerics/vectors.h"

namespace korvelt {

FittedSurface::FittedSurface(int variables)
    : variables_(variables),
      coefficients_((variables + 1) * (variables + 2) / 2),
      terms_(coefficients_.size()) {}

void FittedSurface::findTerms(Numbers v, std::span<double> values) const {
  std::size_t place = 0;
  values[place++] = 1;
  for (const double x : v) values[place++] = x;
  for (std::size_t i = 0; i < v.size(); ++i)
    for (std::size_t k = i; k < v.size(); ++k) values[place++] = v[i] * v[k];
}

// Terms that aren't free have the coefficient 0.
double FittedSurface::value(Numbers v) const {
  double sum = coefficients_[0];
  for (int i = 0; i < variables_; ++i) {
    double factor = coefficients_[linear(i)];
    for (int k = i; k < variables_; ++k) factor += coefficients_[product(i, k)] * v[k];
    sum += factor * v[i];
  }
  return sum;
}

void FittedSurface::findSlope(Numbers v, std::span<double> slope) const {
  for (int i = 0; i < variables_; ++i) slope[i] = coefficients_[linear(i)];
  for (int i = 0; i < variables_; ++i) {
    for (int k = i; k < variables_; ++k) {
      const double c = coefficients_[product(i, k)];
      slope[i] += c * v[k];
      slope[k] += c * v[i];
    }
  }
}

namespace {

// The normal equations A x = r by Cholesky factors. A column that depends on those before it is
// left out, and its x is 0.
std::vector<char> solveIndependent(Matrix& a, std::vector<double>& r) {
  const int n = a.rows();
  const double least = std::sqrt(a(0, 0)) / 100000;
  std::vector<char> dependent(n);
  for (int i = 0; i < n; ++i) {
    double rest = a(i, i);
    for (int j = 0; j < i; ++j) {
      if (dependent[j] != 0) continue;
      double sum = a(j, i);
      for (int l = 0; l < j; ++l) sum -= a(l, j) * a(l, i);
      a(j, i) = sum / a(j, j);
      rest -= a(j, i) * a(j, i);
    }
    if (rest > least) {
      a(i, i) = std::sqrt(rest);
      continue;
    }
    dependent[i] = 1;
    r[i] = 0;
    for (int j = 0; j <= i; ++j) a(j, i) = 0;
  }
  for (int i = 0; i < n; ++i) {
    if (dependent[i] != 0) continue;
    for (int j = 0; j < i; ++j) r[i] -= a(j, i) * r[j];
    r[i] /= a(i, i);
  }
  for (int i = n - 1; i >= 0; --i) {
    if (dependent[i] != 0) continue;
    r[i] /= a(i, i);
    for (int j = 0; j < i; ++j) r[j] -= a(j, i) * r[i];
  }
  return dependent;
}

}  // namespace

void FittedSurface::fit(const Matrix& points, Numbers values, std::span<const int> chosen) {
  std::vector<int> free;
  for (int term = 0; term < static_cast<int>(terms_.size()); ++term)
    if (terms_[term] != Term::Fixed) free.push_back(term);
  const int n = static_cast<int>(free.size());
  Matrix a(n, n);
  std::vector<double> r(n), all(terms_.size()), row(n);
  for (const int point : chosen) {
    findTerms(points.column(point), all);
    for (int i = 0; i < n; ++i) row[i] = all[free[i]];
    for (int k = 0; k < n; ++k)
      DAXPY(row[k], std::span(row).first(k + 1), a.column(k).first(k + 1));
    DAXPY(values[point], row, r);
  }
  const std::vector<char> dependent = solveIndependent(a, r);
  for (int i = 0; i < n; ++i) {
    coefficients_[free[i]] = dependent[i] != 0 ? 0 : r[i];
    terms_[free[i]] = dependent[i] != 0 ? Term::Excluded : Term::Free;
  }
}

}  // namespace korvelt

#include "numerics/eigenvalues.h"

#include <cmath>
#include <limits>
#include <utility>

#include "numerics/vectors.h"

namespace korvelt {
namespace {

// Householder reduction A = Q T Q'. The lower triangle of `a` is used up; its columns keep the
// reflection vectors below the diagonal, `weights` their factors: H = I - weight * v v'.
void reduceToTridiagonal(Matrix& a, std::span<double> diagonal, std::span<double> beside,
                         std::span<double> weights) {
  const int order = a.columns();
  std::vector<double> work(order);
  for (int k = 0; k < order; ++k) {
    diagonal[k] = a(k, k);
    weights[k] = 0;
    if (k + 1 == order) break;
    const std::span<double> v = a.column(k).subspan(k + 1);
    beside[k] = v[0];
    if (DASUM(v.subspan(1)) == 0) continue;

    const double norm = DNRM2(v);
    const double sign = std::copysign(1.0, v[0]);
    beside[k] = -sign * norm;
    for (double& value : v) value /= norm;
    weights[k] = 1 / (1 + std::abs(v[0]));
    v[0] += sign;

    // The rest of the matrix, B, becomes H B H = B - v w' - w v'.
    const std::span<double> w = std::span(work).first(v.size());
    std::fill(w.begin(), w.end(), 0.0);
    for (std::size_t j = 0; j < v.size(); ++j) {
      const std::span<double> column = a.column(k + 1 + static_cast<int>(j)).subspan(k + 1 + j);
      w[j] += column[0] * v[j] + DDOT(column.subspan(1), v.subspan(j + 1));
      DAXPY(v[j], column.subspan(1), w.subspan(j + 1));
    }
    DSCAL(weights[k], w);
    DAXPY(-weights[k] / 2 * DDOT(w, v), v, w);
    for (std::size_t j = 0; j < v.size(); ++j) {
      const std::span<double> column = a.column(k + 1 + static_cast<int>(j)).subspan(k + 1 + j);
      DAXPY(-w[j], v.subspan(j), column);
      DAXPY(-v[j], w.subspan(j), column);
    }
  }
}

// Q, the product of the reflections.
void formReflections(const Matrix& a, std::span<const double> weights, Matrix& q) {
  const int order = a.columns();
  q = Matrix::identity(order);
  for (int k = order - 2; k >= 0; --k) {
    if (weights[k] == 0) continue;
    const std::span<const double> v = a.column(k).subspan(k + 1);
    for (int j = k + 1; j < order; ++j) {
      const std::span<double> column = q.column(j).subspan(k + 1);
      DAXPY(-weights[k] * DDOT(v, column), v, column);
    }
  }
}

int solve(const Matrix& a, std::vector<double>& values, Matrix* vectors) {
  assert(a.rows() == a.columns());
  const int order = a.columns();
  Matrix work = a;
  std::vector<double> beside(order), weights(order);
  values.assign(order, 0.0);
  reduceToTridiagonal(work, values, beside, weights);
  Matrix rows(0, order);
  if (vectors != nullptr) formReflections(work, weights, rows);
  const int status = tridiagonalEigenvalues(values, beside, rows);
  if (vectors != nullptr) *vectors = std::move(rows);
  return status;
}

// One step of the QL method with an implicit shift, on the block from `first` to `last`.
void stepQl(std::span<double> diagonal, std::span<double> beside, Matrix& rows, int first,
            int last) {
  double g = (diagonal[first + 1] - diagonal[first]) / (2 * beside[first]);
  g = diagonal[last] - diagonal[first] + beside[first] / (g + std::copysign(std::hypot(g, 1.0), g));
  double sine = 1, cosine = 1, shift = 0;
  for (int i = last - 1; i >= first; --i) {
    const double f = sine * beside[i];
    const double b = cosine * beside[i];
    const double r = std::hypot(f, g);
    beside[i + 1] = r;
    if (r == 0) {  // the block falls apart here
      diagonal[i + 1] -= shift;
      beside[last] = 0;
      return;
    }
    sine = f / r;
    cosine = g / r;
    g = diagonal[i + 1] - shift;
    const double s = (diagonal[i] - g) * sine + 2 * cosine * b;
    shift = sine * s;
    diagonal[i + 1] = g + shift;
    g = cosine * s - b;
    for (int row = 0; row < rows.rows(); ++row) {
      const double right = rows(row, i + 1);
      rows(row, i + 1) = sine * rows(row, i) + cosine * right;
      rows(row, i) = cosine * rows(row, i) - sine * right;
    }
  }
  diagonal[first] -= shift;
  beside[first] = g;
  beside[last] = 0;
}

// Sorts the eigenvalues, and with them the columns of `rows`.
void sortAscending(std::span<double> values, Matrix& rows) {
  const int order = static_cast<int>(values.size());
  for (int i = 0; i + 1 < order; ++i) {
    int smallest = i;
    for (int j = i + 1; j < order; ++j)
      if (values[j] < values[smallest]) smallest = j;
    if (smallest == i) continue;
    std::swap(values[i], values[smallest]);
    for (int row = 0; row < rows.rows(); ++row) std::swap(rows(row, i), rows(row, smallest));
  }
}

}  // namespace

int RSEIG(const Matrix& a, std::vector<double>& values, Matrix& vectors) {
  return solve(a, values, &vectors);
}

int RSEIG(const Matrix& a, std::vector<double>& values) { return solve(a, values, nullptr); }

int tridiagonalEigenvalues(std::span<double> diagonal, std::span<double> beside, Matrix& rows) {
  constexpr int mostSteps = 30;
  constexpr double epsilon = std::numeric_limits<double>::epsilon();
  const int order = static_cast<int>(diagonal.size());
  assert(static_cast<int>(beside.size()) == order && rows.columns() == order);
  if (order == 0) return 0;
  beside[order - 1] = 0;
  double largest = 0;
  for (int i = 0; i < order; ++i)
    largest = std::max(largest, std::abs(diagonal[i]) + std::abs(beside[i]));

  const auto negligible = [&](int i) {
    const double near = std::abs(diagonal[i]) + std::abs(diagonal[i + 1]);
    return std::abs(beside[i]) <= epsilon * (near + epsilon * largest);
  };
  for (int first = 0; first < order; ++first) {
    for (int step = 0;; ++step) {
      int last = first;  // of the block that still hangs together
      while (last + 1 < order && !negligible(last)) ++last;
      if (last == first) break;
      if (step == mostSteps) return first + 1;
      stepQl(diagonal, beside, rows, first, last);
    }
  }
  sortAscending(diagonal, rows);
  return 0;
}

}  // namespace korvelt

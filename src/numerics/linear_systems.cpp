#include "numerics/linear_systems.h"

#include <cmath>
#include <utility>

#include "numerics/vectors.h"

namespace korvelt {
namespace {

// The largest column sum of |A|.
double norm1(const Matrix& a) {
  double norm = 0;
  for (int j = 0; j < a.columns(); ++j) {
    const double sum = DASUM(a.column(j));
    if (!(sum <= norm)) norm = sum;
  }
  return norm;
}

// Estimates 1 / (|A| |inverse of A|) in the 1-norm, from a few solutions with A and A' (the method
// of Hager and Higham). `solve(x, system)` replaces x by the solution.
template <typename Solve>
double reciprocalCondition(double norm, int order, Solve solve) {
  if (order == 0 || norm == 0) return 0;
  std::vector<double> x(order, 1.0 / order);
  double inverseNorm = 0;
  int unit = -1;
  for (int step = 0; step < 5; ++step) {
    solve(x, System::Plain);
    const double size = DASUM(x);
    if (step > 0 && size <= inverseNorm) break;
    inverseNorm = size;
    for (double& value : x) value = std::copysign(1.0, value);
    solve(x, System::Transposed);
    const int steepest = IDAMAX(x);
    if (steepest == unit) break;
    unit = steepest;
    std::fill(x.begin(), x.end(), 0.0);
    x[unit] = 1;
  }
  // A second opinion for matrices that hide from the search above.
  for (int i = 0; i < order; ++i)
    x[i] = (i % 2 == 0 ? 1 : -1) * (1 + (order > 1 ? double(i) / (order - 1) : 0));
  solve(x, System::Plain);
  inverseNorm = std::max(inverseNorm, 2 * DASUM(x) / (3 * order));

  const double condition = norm * inverseNorm;
  return std::isfinite(condition) ? std::min(1 / condition, 1.0) : 0;
}

void invertUpper(Matrix& t) {
  for (int k = 0; k < t.columns(); ++k) {
    t(k, k) = 1 / t(k, k);
    DSCAL(-t(k, k), t.column(k).first(k));
    for (int j = k + 1; j < t.columns(); ++j) {
      const double factor = std::exchange(t(k, j), 0.0);
      DAXPY(factor, t.column(k).first(k + 1), t.column(j).first(k + 1));
    }
  }
}

void invertLower(Matrix& t) {
  for (int k = t.columns() - 1; k >= 0; --k) {
    t(k, k) = 1 / t(k, k);
    DSCAL(-t(k, k), t.column(k).subspan(k + 1));
    for (int j = 0; j < k; ++j) {
      const double factor = std::exchange(t(k, j), 0.0);
      DAXPY(factor, t.column(k).subspan(k), t.column(j).subspan(k));
    }
  }
}

}  // namespace

void Determinant::multiplyBy(double factor) {
  mantissa *= factor;
  if (mantissa == 0 || !std::isfinite(mantissa)) return;
  for (; std::abs(mantissa) < 1; --exponent) mantissa *= 10;
  for (; std::abs(mantissa) >= 10; ++exponent) mantissa /= 10;
}

double Determinant::value() const { return mantissa * std::pow(10.0, exponent); }

double Determinant::logarithm() const {
  return std::log(std::abs(mantissa)) + exponent * std::log(10.0);
}

int DPOFA(Matrix& a) {
  assert(a.rows() == a.columns());
  for (int j = 0; j < a.columns(); ++j) {
    const std::span<double> column = a.column(j);
    double rest = column[j];
    for (int k = 0; k < j; ++k) {
      column[k] = (column[k] - DDOT(a.column(k).first(k), column.first(k))) / a(k, k);
      rest -= column[k] * column[k];
    }
    if (!(rest > 0)) return j + 1;
    column[j] = std::sqrt(rest);
  }
  return 0;
}

int DPOCO(Matrix& a, double& rcond) {
  std::vector<double> columnSums(a.columns());
  for (int j = 0; j < a.columns(); ++j) {
    for (int i = 0; i <= j; ++i) {
      columnSums[j] += std::abs(a(i, j));
      if (i < j) columnSums[i] += std::abs(a(i, j));
    }
  }
  if (const int block = DPOFA(a); block != 0) return block;
  const double norm = columnSums.empty() ? 0 : columnSums[IDAMAX(columnSums)];
  rcond = reciprocalCondition(norm, a.columns(), [&](std::span<double> x, System) { DPOSL(a, x); });
  return 0;
}

void DPOSL(const Matrix& factor, std::span<double> b) {
  const int order = factor.columns();
  assert(static_cast<int>(b.size()) == order);
  for (int k = 0; k < order; ++k)
    b[k] = (b[k] - DDOT(factor.column(k).first(k), b.first(k))) / factor(k, k);
  for (int k = order - 1; k >= 0; --k) {
    b[k] /= factor(k, k);
    DAXPY(-b[k], factor.column(k).first(k), b.first(k));
  }
}

Determinant DPODI(Matrix& factor, MatrixJob job) {
  Determinant determinant;
  if (job != MatrixJob::Inverse) {
    for (int i = 0; i < factor.columns(); ++i) {
      determinant.multiplyBy(factor(i, i));
      determinant.multiplyBy(factor(i, i));
    }
  }
  if (job != MatrixJob::Determinant) {
    invertUpper(factor);
    // The inverse of R' R is the inverse of R times its transpose.
    for (int j = 0; j < factor.columns(); ++j) {
      const std::span<double> column = factor.column(j);
      for (int k = 0; k < j; ++k)
        DAXPY(column[k], column.first(k + 1), factor.column(k).first(k + 1));
      DSCAL(column[j], column.first(j + 1));
    }
  }
  return determinant;
}

int DGEFA(Matrix& a, std::span<int> pivots) {
  const int order = a.columns();
  assert(a.rows() == order && static_cast<int>(pivots.size()) == order);
  int status = 0;
  for (int k = 0; k < order; ++k) {
    const std::span<double> column = a.column(k);
    const int pivot = k + IDAMAX(column.subspan(k));
    pivots[k] = pivot;
    if (column[pivot] == 0) {
      status = k + 1;
      continue;
    }
    std::swap(column[pivot], column[k]);
    const std::span<double> multipliers = column.subspan(k + 1);
    DSCAL(-1 / column[k], multipliers);
    for (int j = k + 1; j < order; ++j) {
      const std::span<double> later = a.column(j);
      std::swap(later[pivot], later[k]);
      DAXPY(later[k], multipliers, later.subspan(k + 1));
    }
  }
  return status;
}

double DGECO(Matrix& a, std::span<int> pivots) {
  const double norm = norm1(a);
  if (DGEFA(a, pivots) != 0) return 0;
  return reciprocalCondition(
      norm, a.columns(), [&](std::span<double> x, System system) { DGESL(a, pivots, x, system); });
}

void DGESL(const Matrix& factors, std::span<const int> pivots, std::span<double> b, System system) {
  const int order = factors.columns();
  assert(static_cast<int>(b.size()) == order);
  if (system == System::Plain) {
    for (int k = 0; k < order; ++k) {
      std::swap(b[pivots[k]], b[k]);
      DAXPY(b[k], factors.column(k).subspan(k + 1), b.subspan(k + 1));
    }
    for (int k = order - 1; k >= 0; --k) {
      b[k] /= factors(k, k);
      DAXPY(-b[k], factors.column(k).first(k), b.first(k));
    }
  } else {
    for (int k = 0; k < order; ++k)
      b[k] = (b[k] - DDOT(factors.column(k).first(k), b.first(k))) / factors(k, k);
    for (int k = order - 1; k >= 0; --k) {
      b[k] += DDOT(factors.column(k).subspan(k + 1), b.subspan(k + 1));
      std::swap(b[pivots[k]], b[k]);
    }
  }
}

Determinant DGEDI(Matrix& factors, std::span<const int> pivots, MatrixJob job) {
  const int order = factors.columns();
  Determinant determinant;
  if (job != MatrixJob::Inverse)
    for (int i = 0; i < order; ++i)
      determinant.multiplyBy(pivots[i] == i ? factors(i, i) : -factors(i, i));
  if (job != MatrixJob::Determinant) {
    invertUpper(factors);
    std::vector<double> multipliers(order);
    for (int k = order - 2; k >= 0; --k) {
      const std::span<double> column = factors.column(k);
      for (int i = k + 1; i < order; ++i) multipliers[i] = std::exchange(column[i], 0.0);
      for (int j = k + 1; j < order; ++j) DAXPY(multipliers[j], factors.column(j), column);
      if (pivots[k] != k)
        std::swap_ranges(column.begin(), column.end(), factors.column(pivots[k]).begin());
    }
  }
  return determinant;
}

int DTRDI(Matrix& t, Triangle triangle) {
  assert(t.rows() == t.columns());
  const int order = t.columns();
  const bool upper = triangle == Triangle::Upper;
  for (int i = 0; i < order; ++i) {
    const int k = upper ? i : order - 1 - i;
    if (t(k, k) == 0) return k + 1;
  }
  upper ? invertUpper(t) : invertLower(t);
  return 0;
}

Determinant DTRDI(const Matrix& t) {
  Determinant determinant;
  for (int i = 0; i < t.columns(); ++i) determinant.multiplyBy(t(i, i));
  return determinant;
}

}  // namespace korvelt

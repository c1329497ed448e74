#include "engine/form/orthonormal_basis.h"

#include <algorithm>
#include <cmath>

#include "numerics/vectors.h"

namespace korvelt {
namespace {

// Removes from column k what the columns before it span, and gives it the length 1. False: less
// than `least` of it is left.
bool orthonormalise(Matrix& basis, int k, double least) {
  const std::span<double> column = basis.column(k);
  for (int pass = 0; pass < 2; ++pass)  // the second one removes what rounding left
    for (int j = 0; j < k; ++j) DAXPY(-DDOT(basis.column(j), column), basis.column(j), column);
  const double left = DNRM2(column);
  if (!(left > least)) return false;
  DSCAL(1 / left, column);
  return true;
}

}  // namespace

std::optional<Matrix> orthonormalised(const Matrix& given) {
  constexpr double dependent = 1.8e-13;
  Matrix basis(given.rows(), given.columns());
  for (int k = 0; k < given.columns(); ++k) {
    const double length = DNRM2(given.column(k));
    if (k == given.rows() || !(length > 0)) return {};
    DAXPY(1 / length, given.column(k), basis.column(k));
    if (!orthonormalise(basis, k, dependent)) return {};
  }
  return basis;
}

std::optional<Matrix> YORTHN(const Matrix& given) {
  const auto first = orthonormalised(given);
  if (!first) return {};
  const int n = given.rows();
  int k = given.columns();
  Matrix basis(n, n);
  std::ranges::copy(first->elements(), basis.elements().begin());
  // A unit vector is taken when enough of it is perpendicular to those before; as many as are
  // missing always are.
  const double enough = 1 / std::sqrt(4.0 * n);
  for (int unit = 0; unit < n && k < n; ++unit) {
    std::ranges::fill(basis.column(k), 0);
    basis(unit, k) = 1;
    if (orthonormalise(basis, k, enough)) ++k;
  }
  if (k < n) return {};
  return basis;
}

}  // namespace korvelt

#include "numerics/matrix_products.h"

#include <cstdlib>

#include "numerics/vectors.h"

namespace korvelt {
namespace {

// y += sign * (rows `first` and on of A) x
void addProduct(double sign, std::span<double> y, const Matrix& a, int first,
                std::span<const double> x) {
  for (std::size_t k = 0; k < x.size(); ++k)
    DAXPY(sign * x[k], a.column(static_cast<int>(k)).subspan(first), y);
}

// y += sign * (columns `first` and on of A)' x
void addTransposedProduct(double sign, std::span<double> y, const Matrix& a, int first,
                          std::span<const double> x) {
  for (std::size_t i = 0; i < y.size(); ++i) {
    const std::span<const double> column = a.column(first + static_cast<int>(i));
    assert(column.size() == x.size());
    double sum = y[i];
    for (std::size_t k = 0; k < x.size(); ++k)
      if (x[k] != 0) sum += sign * x[k] * column[k];
    y[i] = sum;
  }
}

template <typename AddColumn>
void multiply(AddColumn addColumn, int rows, const Matrix& a, const Matrix& b, Matrix& c,
              ProductMode mode) {
  assert(&a != &c && &b != &c);
  const int code = static_cast<int>(mode);
  const bool lowerOnly = std::abs(code) >= 10;
  const bool clears = std::abs(code) == 1 || std::abs(code) == 10;
  const double sign = code > 0 ? 1 : -1;
  if (clears && !lowerOnly && (c.rows() != rows || c.columns() != b.columns()))
    c.reset(rows, b.columns());
  assert(c.rows() == rows && c.columns() == b.columns());
  const int columns = lowerOnly ? std::min(rows, b.columns()) : b.columns();
  for (int j = 0; j < columns; ++j) {
    const int first = lowerOnly ? j : 0;
    const std::span<double> target = c.column(j).subspan(first);
    if (clears) std::fill(target.begin(), target.end(), 0.0);
    addColumn(sign, target, a, first, b.column(j));
  }
}

}  // namespace

void FKMMUL(const Matrix& a, const Matrix& b, Matrix& c, ProductMode mode) {
  assert(a.columns() == b.rows());
  multiply(addProduct, a.rows(), a, b, c, mode);
}

void FKMMTA(const Matrix& a, const Matrix& b, Matrix& c, ProductMode mode) {
  assert(a.rows() == b.rows());
  multiply(addTransposedProduct, a.columns(), a, b, c, mode);
}

void FKATBA(const Matrix& a, const Matrix& b, Matrix& c, ProductMode mode) {
  if (mode != ProductMode::Set && mode != ProductMode::Negate) return;
  assert(&a != &c && &b != &c && b.rows() == a.rows() && b.columns() == a.rows());
  const double sign = mode == ProductMode::Set ? 1 : -1;
  const int order = a.columns();
  c.reset(order, order);
  std::vector<double> product(a.rows());
  for (int j = 0; j < order; ++j) {
    std::fill(product.begin(), product.end(), 0.0);
    addProduct(1, product, b, 0, a.column(j));
    addTransposedProduct(sign, c.column(j).subspan(j), a, j, product);
    for (int k = j + 1; k < order; ++k) c(j, k) = c(k, j);
  }
}

void FKYPMX(std::span<double> y, const Matrix& a, std::span<const double> x) {
  addProduct(1, y, a, 0, x);
}
void FKYMMX(std::span<double> y, const Matrix& a, std::span<const double> x) {
  addProduct(-1, y, a, 0, x);
}
void FKYPTX(std::span<double> y, const Matrix& a, std::span<const double> x) {
  addTransposedProduct(1, y, a, 0, x);
}
void FKYMTX(std::span<double> y, const Matrix& a, std::span<const double> x) {
  addTransposedProduct(-1, y, a, 0, x);
}

}  // namespace korvelt

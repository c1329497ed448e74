#include "engine/optim/quasi_newton_matrix.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "numerics/matrix_products.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double tiny = 2.5 * std::numeric_limits<double>::epsilon();

// The part of column j below the diagonal.
std::span<double> below(Matrix& matrix, int j) { return matrix.column(j).subspan(j + 1); }

// L D L' + z z', by the composite t-method of Fletcher and Powell.
void addSquare(Matrix& lower, std::span<double> diagonal, std::span<double> z) {
  double t = 1;
  for (std::size_t j = 0; j < z.size(); ++j) {
    const std::span<double> column = below(lower, static_cast<int>(j)), rest = z.subspan(j + 1);
    const double p = z[j], d = diagonal[j];
    const double next = t + p * p / d, beta = p / (d * next);
    const bool growsLittle = next <= 4 * t;  // the order of the steps keeps rounding errors small
    for (std::size_t r = 0; r < rest.size(); ++r) {
      const double l = column[r], old = rest[r];
      rest[r] = old - p * l;
      column[r] = growsLittle ? l + beta * rest[r] : t / next * l + beta * old;
    }
    diagonal[j] = d * next / t;
    t = next;
  }
}

// L D L' - w w'; `p` becomes the solution of L p = w.
void subtractSquare(Matrix& lower, std::span<double> diagonal, std::span<double> w,
                    std::span<double> p) {
  std::copy(w.begin(), w.end(), p.begin());
  double sum = 0;
  for (std::size_t j = 0; j < p.size(); ++j) {
    DAXPY(-p[j], below(lower, static_cast<int>(j)), p.subspan(j + 1));
    sum += p[j] * p[j] / diagonal[j];
  }
  double t = std::max(tiny, 1 - sum);
  for (std::size_t j = p.size(); j-- > 0;) {
    const std::span<double> column = below(lower, static_cast<int>(j)), rest = w.subspan(j + 1);
    const double d = diagonal[j], next = t + p[j] * p[j] / d, beta = -p[j] / (d * t);
    w[j] = p[j];
    for (std::size_t r = 0; r < rest.size(); ++r) {
      const double l = column[r];
      column[r] = l + beta * rest[r];
      rest[r] += p[j] * l;
    }
    diagonal[j] = d * t / next;
    t = next;
  }
}

}  // namespace

void LDLUPD(Matrix& lower, std::span<double> diagonal, std::span<double> z, std::span<double> w) {
  addSquare(lower, diagonal, z);
  subtractSquare(lower, diagonal, w, z);
}

void QuasiNewtonMatrix::reset(int order, Form form) {
  form_ = form;
  matrix_.reset(order, order);
  for (int i = 0; i < order; ++i) matrix_(i, i) = 1;
  if (!isFactored()) return;
  lower_ = matrix_;
  diagonal_.assign(order, 1.0);
  rootTimesX_.assign(order, 0.0);
}

double QuasiNewtonMatrix::multiply(std::span<const double> x, std::span<double> product) const {
  std::fill(product.begin(), product.end(), 0.0);
  if (!isFactored()) {
    FKYPMX(product, matrix_, x);
    return DDOT(product, x);
  }
  std::fill(rootTimesX_.begin(), rootTimesX_.end(), 0.0);
  FKYPMX(rootTimesX_, matrix_, x);
  FKYPTX(product, matrix_, rootTimesX_);
  return DDOT(rootTimesX_, rootTimesX_);
}

bool QuasiNewtonMatrix::update(std::span<double> y, std::span<double> w) {
  if (isFactored()) {
    LDLUPD(lower_, diagonal_, y, w);
    return formRoot();
  }
  for (int j = 0; j < matrix_.columns(); ++j) {
    for (int i = 0; i <= j; ++i) {
      matrix_(i, j) += y[i] * y[j] - w[i] * w[j];
      matrix_(j, i) = matrix_(i, j);
    }
  }
  return true;
}

// R = D^(1/2) L'
bool QuasiNewtonMatrix::formRoot() {
  for (int i = 0; i < matrix_.columns(); ++i) {
    const double root = std::sqrt(diagonal_[i]);
    if (!(root > tiny * tiny)) return false;
    matrix_(i, i) = root;
    for (int k = i + 1; k < matrix_.columns(); ++k) matrix_(i, k) = root * lower_(k, i);
  }
  return true;
}

}  // namespace korvelt

// The approximation of second derivatives that an iteration builds from the gradients it sees.
#pragma once

#include <span>
#include <vector>

#include "numerics/matrix.h"

namespace korvelt {

class QuasiNewtonMatrix {
 public:
  // The plain matrix B, or R with B = R'R. The factors cost more, but rounding errors cannot make
  // the matrix indefinite; that matters where there are many variables.
  enum class Form { Plain, Factored };

  void reset(int order, Form form);  // to the unit matrix

  bool isFactored() const { return form_ == Form::Factored; }
  const Matrix& matrix() const { return matrix_; }  // B or R

  // product = B x; returns x'B x.
  double multiply(std::span<const double> x, std::span<double> product) const;

  // Adds y y' - w w' and destroys both vectors. False when the matrix has come too near to a
  // singular one.
  [[nodiscard]] bool update(std::span<double> y, std::span<double> w);

 private:
  bool formRoot();

  Form form_ = Form::Plain;
  Matrix matrix_;
  Matrix lower_;                  // B = L D L': L below its unit diagonal
  std::vector<double> diagonal_;  // D
  mutable std::vector<double> rootTimesX_;
};

// Turns the factors of L D L' into those of L D L' + z z' - w w' and destroys both vectors. L
// stands below the diagonal of its matrix; the rest of that is not touched. D stays positive, even
// where the result would not be positive definite.
void LDLUPD(Matrix& lower, std::span<double> diagonal, std::span<double> z, std::span<double> w);

}  // namespace korvelt

// Products of matrices and vectors.
//
// A zero element of the right factor skips the column that it meets in the left one: infinities
// there do no harm, and products with unit vectors or half-empty gradients are cheap.
#pragma once

#include <span>

#include "numerics/matrix.h"

namespace korvelt {

// What a product P does to its target C. The modes for the lower triangle (diagonal included)
// leave everything above the diagonal as it is.
enum class ProductMode {
  Set = 1,        // C = P
  Add = 2,        // C += P
  Negate = -1,    // C = -P
  Subtract = -2,  // C -= P
  SetLower = 10,  // the same four for the lower triangle
  AddLower = 20,
  NegateLower = -10,
  SubtractLower = -20,
};

// P = A B and P = A' B. C must be another matrix than A and B. `Set` and `Negate` give it the size
// of P; with all other modes it has this size already.
void FKMMUL(const Matrix& a, const Matrix& b, Matrix& c, ProductMode mode = ProductMode::Set);
void FKMMTA(const Matrix& a, const Matrix& b, Matrix& c, ProductMode mode = ProductMode::Set);

// C = A' B A for a symmetric B, or with the mode `Negate` -A' B A. C comes out exactly symmetric.
// Any other mode changes nothing.
void FKATBA(const Matrix& a, const Matrix& b, Matrix& c, ProductMode mode = ProductMode::Set);

// y += A x,  y -= A x,  y += A' x,  y -= A' x
void FKYPMX(std::span<double> y, const Matrix& a, std::span<const double> x);
void FKYMMX(std::span<double> y, const Matrix& a, std::span<const double> x);
void FKYPTX(std::span<double> y, const Matrix& a, std::span<const double> x);
void FKYMTX(std::span<double> y, const Matrix& a, std::span<const double> x);

}  // namespace korvelt

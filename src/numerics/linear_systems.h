// Linear systems: factorise once, then solve, invert or take the determinant.
//
//   double rcond;                                   // symmetric, positive definite
//   if (DPOCO(a, rcond) != 0) return notPositiveDefinite;
//   DPOSL(a, b);                                    // b becomes the solution of A x = b
//
//   std::vector<int> pivots(n);                     // any square matrix
//   if (1 + DGECO(a, pivots) == 1) return singular;
//   DGESL(a, pivots, b);
//
// Solving and inverting with a singular factor gives infinities and NaN: ask the factorisation
// first.
#pragma once

#include <span>

#include "numerics/matrix.h"

namespace korvelt {

// mantissa * 10^exponent with 1 <= |mantissa| < 10, or mantissa 0. A product of many numbers
// stays in range this way.
struct Determinant {
  double mantissa = 1;
  double exponent = 0;

  void multiplyBy(double factor);
  double value() const;      // may overflow or underflow
  double logarithm() const;  // ln |determinant|
};

enum class MatrixJob { Inverse, Determinant, Both };
enum class Triangle { Lower, Upper };
enum class System { Plain, Transposed };

// Cholesky factorisation A = R' R. Reads the upper triangle of A and replaces it by R; what stands
// below the diagonal stays. Returns 0, or the order k of the first leading block that is not
// positive definite (NaN included).
[[nodiscard]] int DPOFA(Matrix& a);

// The same, and an estimate of the reciprocal condition number in the 1-norm, untouched on failure.
[[nodiscard]] int DPOCO(Matrix& a, double& rcond);

// Solves A x = b with the factor R; b becomes x.
void DPOSL(const Matrix& factor, std::span<double> b);

// Determinant of A and, in the upper triangle in place of R, its inverse, from the factor R.
Determinant DPODI(Matrix& factor, MatrixJob job);

// LU factorisation with partial pivoting, in place; `pivots` has one place for each row. Always
// completes. Returns 0, or k when U has a zero in its k-th diagonal place (the last such k).
[[nodiscard]] int DGEFA(Matrix& a, std::span<int> pivots);

// The same; returns an estimate of the reciprocal condition number in the 1-norm, 0 for a singular
// matrix. A matrix counts as singular when 1 + this is 1.
[[nodiscard]] double DGECO(Matrix& a, std::span<int> pivots);

// Solves A x = b, or A' x = b, with the factors of DGEFA or DGECO; b becomes x.
void DGESL(const Matrix& factors, std::span<const int> pivots, std::span<double> b,
           System system = System::Plain);

// Determinant of A and, in place of the factors, its inverse.
Determinant DGEDI(Matrix& factors, std::span<const int> pivots, MatrixJob job);

// Inverts a triangular matrix in place; the other triangle is not touched. Returns 0, or k when the
// k-th diagonal element is 0 and nothing was changed: the first such k of an upper, the last of a
// lower triangle. The second form gives the determinant.
[[nodiscard]] int DTRDI(Matrix& t, Triangle triangle);
Determinant DTRDI(const Matrix& t);

}  // namespace korvelt

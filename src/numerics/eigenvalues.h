// Eigenvalues and eigenvectors of symmetric matrices.
#pragma once

#include <span>
#include <vector>

#include "numerics/matrix.h"

namespace korvelt {

// Eigenvalues of the symmetric matrix A in ascending order and, in the columns of `vectors`, their
// orthonormal eigenvectors. Only the lower triangle of A is read. Returns 0, or k when the k-th
// eigenvalue doesn't settle (the values before it are right, but not all sorted in).
[[nodiscard]] int RSEIG(const Matrix& a, std::vector<double>& values, Matrix& vectors);
[[nodiscard]] int RSEIG(const Matrix& a, std::vector<double>& values);

// The same for a tridiagonal matrix: `diagonal` becomes the eigenvalues, `beside` (as long; its
// last place is free) is used up. The columns of `rows`, which has any number of rows, are combined
// as the eigenvectors are: start with the unit matrix to get the eigenvectors, with its first row
// to get their first components.
[[nodiscard]] int tridiagonalEigenvalues(std::span<double> diagonal, std::span<double> beside,
                                         Matrix& rows);

}  // namespace korvelt

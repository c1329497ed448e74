// Linear systems with a band matrix: `below` diagonals under the main one, `above` over it.
//
// Element (i, j) stands in row i - j + below + above of column j of a matrix with
// 2 below + above + 1 rows; the first `below` rows are room for the factors.
#pragma once

#include <span>

#include "numerics/linear_systems.h"

namespace korvelt {

// LU factorisation with partial pivoting. Returns 0, or k when U has a zero in its k-th diagonal
// place (the last such k).
[[nodiscard]] int DGBFA(Matrix& band, int below, int above, std::span<int> pivots);

// Solves A x = b, or A' x = b, with the factors; b becomes x.
void DGBSL(const Matrix& factors, int below, int above, std::span<const int> pivots,
           std::span<double> b, System system = System::Plain);

}  // namespace korvelt

#pragma once

#include <optional>

#include "numerics/matrix.h"

namespace korvelt {

// An orthonormal basis whose first columns span those of `given`, in their order; the others span
// what is perpendicular to them. Nothing: the given columns depend on one another.
std::optional<Matrix> YORTHN(const Matrix& given);

// Only these first columns.
std::optional<Matrix> orthonormalised(const Matrix& given);

}  // namespace korvelt

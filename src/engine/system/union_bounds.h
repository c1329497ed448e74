// Bounds of the probability of a union, from the probabilities of its parts and of their pairs.
#pragma once

#include "numerics/matrix.h"

namespace korvelt {

struct UnionBounds {
  double lower = 0, upper = 0;
};

// The diagonal holds the probabilities of the parts, the rest those of the pairs (symmetric). The
// best of several orders of the parts counts. One or two parts give the exact probability twice.
UnionBounds YDTBOU(const Matrix& probabilities);

}  // namespace korvelt

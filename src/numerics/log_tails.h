#pragma once

#include <cmath>

#include "numerics/constants.h"

namespace korvelt {

// The natural logarithms of a probability and of its complement. Each keeps its digits, also where
// the probability itself is far below the smallest double or rounds to 1.
struct LogTails {
  double lower;
  double upper;
};

// The one from the other: ln(1 - exp(logarithm)).
inline double logComplement(double logarithm) {
  return logarithm > -ln2 ? std::log(-std::expm1(logarithm)) : std::log1p(-std::exp(logarithm));
}

}  // namespace korvelt

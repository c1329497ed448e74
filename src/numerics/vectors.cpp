#include "numerics/vectors.h"

#include <limits>

namespace korvelt {

double DNRM2(std::span<const double> x) {
  double squares = 0;
  for (double value : x) squares += value * value;
  // Far from both ends of the number range the plain sum is exact enough.
  constexpr double small = 1e-280, large = std::numeric_limits<double>::max();
  if (squares > small && squares <= large) return std::sqrt(squares);

  double scale = 0;
  double scaledSquares = 0;
  for (double value : x) {
    const double size = std::abs(value);
    if (size == 0) continue;
    if (std::isinf(size)) return size;
    if (scale >= size) {
      scaledSquares += (size / scale) * (size / scale);
    } else {
      scaledSquares = 1 + scaledSquares * (scale / size) * (scale / size);
      scale = size;
    }
    if (std::isnan(size)) return size;
  }
  return scale * std::sqrt(scaledSquares);
}

}  // namespace korvelt

#include "numerics/band_systems.h"

#include <utility>

#include "numerics/vectors.h"

namespace korvelt {

int DGBFA(Matrix& band, int below, int above, std::span<int> pivots) {
  const int order = band.columns();
  const int diagonal = below + above;
  assert(band.rows() == diagonal + below + 1 && static_cast<int>(pivots.size()) == order);
  for (int j = 0; j < order; ++j)
    for (int row = 0; row < below; ++row) band(row, j) = 0;
  int status = 0;
  int reach = 0;  // the last column that the rows met so far have elements in
  for (int k = 0; k < order; ++k) {
    const int length = std::min(below, order - 1 - k);
    const std::span<double> column = band.column(k).subspan(diagonal, length + 1);
    const int pivot = IDAMAX(column);
    pivots[k] = k + pivot;
    if (column[pivot] == 0) {
      status = k + 1;
      continue;
    }
    std::swap(column[0], column[pivot]);
    const std::span<double> multipliers = column.subspan(1);
    DSCAL(-1 / column[0], multipliers);
    reach = std::min(std::max(reach, above + pivots[k]), order - 1);
    for (int j = k + 1; j <= reach; ++j) {
      const std::span<double> later = band.column(j).subspan(diagonal - (j - k), length + 1);
      std::swap(later[0], later[pivot]);
      DAXPY(later[0], multipliers, later.subspan(1));
    }
  }
  return status;
}

void DGBSL(const Matrix& factors, int below, int above, std::span<const int> pivots,
           std::span<double> b, System system) {
  const int order = factors.columns();
  const int diagonal = below + above;
  const auto multipliers = [&](int k) {
    return factors.column(k).subspan(diagonal + 1, std::min(below, order - 1 - k));
  };
  const auto aboveDiagonal = [&](int k) {
    const int length = std::min(k, diagonal);
    return factors.column(k).subspan(diagonal - length, length);
  };
  const auto meeting = [&](int first, std::span<const double> part) {
    return b.subspan(first, part.size());
  };

  if (system == System::Plain) {
    for (int k = 0; k < order; ++k) {
      std::swap(b[pivots[k]], b[k]);
      DAXPY(b[k], multipliers(k), meeting(k + 1, multipliers(k)));
    }
    for (int k = order - 1; k >= 0; --k) {
      b[k] /= factors(diagonal, k);
      const auto part = aboveDiagonal(k);
      DAXPY(-b[k], part, meeting(k - static_cast<int>(part.size()), part));
    }
  } else {
    for (int k = 0; k < order; ++k) {
      const auto part = aboveDiagonal(k);
      b[k] = (b[k] - DDOT(part, meeting(k - static_cast<int>(part.size()), part))) /
             factors(diagonal, k);
    }
    for (int k = order - 1; k >= 0; --k) {
      b[k] += DDOT(multipliers(k), meeting(k + 1, multipliers(k)));
      std::swap(b[pivots[k]], b[k]);
    }
  }
}

}  // namespace korvelt

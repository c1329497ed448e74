// Interpolation of surfaces. Between values of which one is missing there is none: NaN.
#include <algorithm>
#include <cmath>
#include <limits>

#include "graphics/charts/curves.h"
#include "graphics/charts/surfaces.h"

namespace korvelt {
namespace {

Range rangeOf(std::span<const double> values) {
  const auto [low, high] = std::ranges::minmax(values);
  return {low, high};
}

double stepped(const Range& range, int i, int count) {
  return count < 2 ? range.centre() : range.low + range.width() * i / (count - 1);
}

// Where a value lies in ascending ones: between `index` and the next, at this share of the way.
struct Between {
  std::size_t index;
  double share;
};
Between locate(std::span<const double> values, double value) {
  if (values.size() < 2) return {0, 0};
  const auto above = std::ranges::upper_bound(values, value);
  const auto next = std::clamp<std::ptrdiff_t>(above - values.begin(), 1, std::ssize(values) - 1);
  const double from = values[next - 1], width = values[next] - from;
  return {static_cast<std::size_t>(next - 1), width > 0 ? (value - from) / width : 0};
}

double mixed(double from, double to, double share) {
  return share == 0 ? from : share == 1 ? to : (1 - share) * from + share * to;
}

template <typename ValueAt>
SurfaceGrid fill(std::span<const double> x, std::span<const double> y, int columns, int rows,
                 ValueAt&& valueAt) {
  SurfaceGrid grid{rangeOf(x), rangeOf(y), columns, rows, {}};
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < columns; ++column)
      grid.values.push_back(valueAt(stepped(grid.x, column, columns), stepped(grid.y, row, rows)));
  return grid;
}

}  // namespace

SurfaceGrid GCSGRD(std::span<const double> x, std::span<const double> y, std::span<const double> z,
                   int columns, int rows) {
  return fill(x, y, columns, rows, [&](double atX, double atY) {
    const Between i = locate(x, atX), j = locate(y, atY);
    const std::size_t right = std::min(i.index + 1, x.size() - 1);
    const std::size_t above = std::min(j.index + 1, y.size() - 1);
    const auto value = [&](std::size_t column, std::size_t row) {
      const double known = z[row * x.size() + column];
      return isMissing(known) ? std::numeric_limits<double>::quiet_NaN() : known;
    };
    const auto alongRow = [&](std::size_t row) {
      return mixed(value(i.index, row), value(right, row), i.share);
    };
    return mixed(alongRow(j.index), alongRow(above), j.share);
  });
}

// Every point counts by the inverse square of its distance, in shares of the ranges.
SurfaceGrid GCSSCT(std::span<const double> x, std::span<const double> y, std::span<const double> z,
                   int columns, int rows) {
  const double width = rangeOf(x).width(), height = rangeOf(y).width();
  return fill(x, y, columns, rows, [&](double atX, double atY) {
    double sum = 0, weights = 0;
    for (std::size_t i = 0; i < z.size(); ++i) {
      if (isMissing(z[i])) continue;
      const double dx = width > 0 ? (x[i] - atX) / width : 0;
      const double dy = height > 0 ? (y[i] - atY) / height : 0;
      const double square = dx * dx + dy * dy;
      if (square < 1E-20) return z[i];
      sum += z[i] / square;
      weights += 1 / square;
    }
    return sum / weights;
  });
}

}  // namespace korvelt

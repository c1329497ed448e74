// Functions that the engineer gives by points.
#pragma once

#include <span>
#include <vector>

#include "base/status.h"

namespace korvelt {

// Ascending in x, and as many y.
struct FitPoints {
  std::vector<double> x, y;

  bool operator==(const FitPoints&) const = default;
};

// The points in ascending order, as the functions below need them.
FitPoints sortedPoints(std::span<const double> x, std::span<const double> y);

// The smooth curve through the points at x. Between two of them it follows the parabolas through
// their neighbours, but stays between their values where neither is a peak. Outside the points the
// last parabola goes on. One point gives a constant, two a line.
// Fails, without a message, when there is no point, or when two that are needed have the same x.
Status GFDINT(const FitPoints& points, double x, double& y);

}  // namespace korvelt

#include "physics/crack/fit_points.h"

#include <algorithm>
#include <numeric>

namespace korvelt {

namespace {

// The parabola through points i, i + 1 and i + 2, by Newton's divided differences.
double parabola(const FitPoints& points, std::size_t i, double x) {
  const double* px = &points.x[i];
  const double* py = &points.y[i];
  const double slope = (py[1] - py[0]) / (px[1] - px[0]);
  const double nextSlope = (py[2] - py[1]) / (px[2] - px[1]);
  const double curvature = (nextSlope - slope) / (px[2] - px[0]);
  return py[0] + (x - px[0]) * (slope + (x - px[1]) * curvature);
}

bool ascends(const FitPoints& points, std::size_t first, std::size_t last) {
  for (std::size_t i = first; i < last; ++i) {
    if (!(points.x[i] < points.x[i + 1])) return false;
  }
  return true;
}

}  // namespace

FitPoints sortedPoints(std::span<const double> x, std::span<const double> y) {
  std::vector<std::size_t> order(std::min(x.size(), y.size()));
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, {}, [&](std::size_t i) { return x[i]; });
  FitPoints points;
  for (const std::size_t i : order) {
    points.x.push_back(x[i]);
    points.y.push_back(y[i]);
  }
  return points;
}

int GFDINT(const FitPoints& points, double x, double& y) {
  const std::size_t n = points.x.size();
  if (n == 0) return 1;
  if (n == 1) {
    y = points.y[0];
    return 0;
  }
  if (n == 2) {
    if (!ascends(points, 0, 1)) return 1;
    y = points.y[0] + (x - points.x[0]) * (points.y[1] - points.y[0]) / (points.x[1] - points.x[0]);
    return 0;
  }

  // x lies behind point `left` and not behind the next one. The parabolas that blend there start
  // at the point before `left` and at `left`; at both ends there is only one.
  const auto behind = std::lower_bound(points.x.begin() + 1, points.x.end(), x);
  const std::size_t left = behind - points.x.begin() - 1;
  const std::size_t first = left == 0 ? 0 : std::min(left - 1, n - 3);
  const std::size_t second = std::min(left, n - 3);
  if (!ascends(points, first, second + 2)) return 1;
  y = parabola(points, first, x);
  if (second != first) {
    const double share = (x - points.x[left]) / (points.x[left + 1] - points.x[left]);
    y += share * (parabola(points, second, x) - y);
  }
  return 0;
}

}  // namespace korvelt

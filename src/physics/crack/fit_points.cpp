#include "physics/crack/fit_points.h"

#include <algorithm>
#include <cmath>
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

// The slope of the curve at a point: that of the parabola through it and its neighbours, or through
// the last three points. It is at most three times as steep as the lines to the neighbours: then
// the curve does not leave the range between two points, unless one of them is a peak.
double slopeAt(const FitPoints& points, std::size_t i) {
  const auto width = [&](std::size_t k) { return points.x[k + 1] - points.x[k]; };
  const auto line = [&](std::size_t k) { return (points.y[k + 1] - points.y[k]) / width(k); };
  const std::size_t last = points.x.size() - 1;
  if (i == 0 || i == last) {
    const std::size_t own = i == 0 ? 0 : last - 1, next = i == 0 ? 1 : last - 2;
    const double slope =
        line(own) + (line(own) - line(next)) * width(own) / (width(own) + width(next));
    const auto [low, high] = std::minmax({0.0, 3 * line(own)});
    return std::clamp(slope, low, high);
  }
  const double before = line(i - 1), after = line(i);
  const double slope = (width(i) * before + width(i - 1) * after) / (width(i - 1) + width(i));
  const double steepest = 3 * std::min(std::abs(before), std::abs(after));
  return std::clamp(slope, -steepest, steepest);
}

bool ascends(const FitPoints& points, std::size_t first, std::size_t last) {
  for (std::size_t i = first; i < last; ++i)
    if (!(points.x[i] < points.x[i + 1])) return false;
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

Status GFDINT(const FitPoints& points, double x, double& y) {
  const std::size_t n = points.x.size();
  if (n == 0) return Status::Failed;
  if (n == 1) {
    y = points.y[0];
    return Status::Ok;
  }
  if (n == 2) {
    if (!ascends(points, 0, 1)) return Status::Failed;
    y = points.y[0] + (x - points.x[0]) * (points.y[1] - points.y[0]) / (points.x[1] - points.x[0]);
    return Status::Ok;
  }

  if (x < points.x.front() || x > points.x.back()) {
    const std::size_t first = x < points.x.front() ? 0 : n - 3;
    if (!ascends(points, first, first + 2)) return Status::Failed;
    y = parabola(points, first, x);
    return Status::Ok;
  }
  const auto behind = std::lower_bound(points.x.begin() + 1, points.x.end(), x);
  const std::size_t right = behind - points.x.begin(), left = right - 1;
  if (!ascends(points, left == 0 ? 0 : left - 1, std::min(right + 1, n - 1))) return Status::Failed;
  // The cubic with the slopes of both points.
  const double width = points.x[right] - points.x[left], t = (x - points.x[left]) / width;
  const double rise = points.y[right] - points.y[left];
  const double bendLeft = slopeAt(points, left) * width - rise;
  const double bendRight = slopeAt(points, right) * width - rise;
  y = points.y[left] + t * (rise + (1 - t) * ((1 - t) * bendLeft - t * bendRight));
  return Status::Ok;
}

}  // namespace korvelt

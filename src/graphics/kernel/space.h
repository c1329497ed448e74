// Points in space and their rotations.
#pragma once

#include <array>
#include <cmath>

namespace korvelt {

struct SpacePoint {
  double x = 0, y = 0, z = 0;
  bool operator==(const SpacePoint&) const = default;
};

constexpr SpacePoint operator+(SpacePoint a, SpacePoint b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr SpacePoint operator-(SpacePoint a, SpacePoint b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr SpacePoint operator*(double s, SpacePoint a) { return {s * a.x, s * a.y, s * a.z}; }
constexpr double dot(SpacePoint a, SpacePoint b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr SpacePoint cross(SpacePoint a, SpacePoint b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline double length(SpacePoint a) { return std::sqrt(dot(a, a)); }
inline SpacePoint unit(SpacePoint a) {
  const double size = length(a);
  return size > 0 ? 1 / size * a : a;
}

// By its rows.
struct Rotation {
  std::array<SpacePoint, 3> rows{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
};

}  // namespace korvelt

// Points, lines and planes in space, and small matrices, in the single precision of the model file.
// Matrices are stored by columns. To copy or fill use std::copy and std::fill. Nothing here issues
// messages.
#pragma once

#include <array>
#include <cmath>
#include <span>

#include "base/banners.h"
#include "base/status.h"

namespace korvelt {

inline constexpr Banner mathBanner{"MATLIB",     "ZEMS Mathematical Library", "5.3-10", "", "",
                                   " 6-OCT-2010"};

template <std::size_t N>
using FloatVector = std::array<float, N>;
using Point = FloatVector<3>;

// A plane is the normal n followed by the offset d: all x with n.x = d.
using Plane = FloatVector<4>;

// The dot product and the distance of two vectors.
float GRSDOT(std::span<const float> x, std::span<const float> y);
float GRDIST(std::span<const float> a, std::span<const float> b);

Point GRCROS(const Point& a, const Point& b);

// x / |x|; a zero vector stays one.
template <std::size_t N>
FloatVector<N> GRUNIT(const FloatVector<N>& x) {
  const float length = std::sqrt(GRSDOT(x, x));
  FloatVector<N> unit = x;
  if (length > 0)
    for (float& value : unit) value /= length;
  return unit;
}

// The smallest and the largest of every `step`-th element; 0 for no elements.
float GRSMIN(std::span<const float> values, int step = 1);
float GRSMAX(std::span<const float> values, int step = 1);

// The plane through p1 whose unit normal points to p2. Fails, with a plane of zeros, when the
// points are less than `tolerance` apart.
Status GRPLN2(const Point& p1, const Point& p2, float tolerance, Plane& plane);

// The plane through three points, its unit normal along (p3 - p1) x (p2 - p1). Fails, with a plane
// of zeros, without two sides of at least `lengthTolerance` with the sine of the angle between them
// at least `angleTolerance`.
Status GRPLN3(const Point& p1, const Point& p2, const Point& p3, float lengthTolerance,
              float angleTolerance, Plane& plane);

template <std::size_t N>
struct PlaneFoot {
  FloatVector<N> foot;
  float distance;
  float side;  // 1: where the normal points to, or in the plane; -1: behind it
};

// The point of a plane that is nearest to p. The normal may have any length.
template <std::size_t N>
PlaneFoot<N> GRPDPL(const FloatVector<N>& p, const FloatVector<N + 1>& plane) {
  const std::span<const float> normal = std::span(plane).first(N);
  const float square = GRSDOT(normal, normal);
  const float a = square > 0 ? (plane[N] - GRSDOT(normal, p)) / square : 0;
  PlaneFoot<N> result{p, std::abs(a) * std::sqrt(square), a > 0 ? -1.0F : 1.0F};
  for (std::size_t i = 0; i < N; ++i) result.foot[i] += a * normal[i];
  return result;
}

template <std::size_t N>
struct LineFoot {
  FloatVector<N> foot;
  float distance;
  float t;  // 0 at a, 1 at b
};

// The point of the line through a and b that is nearest to p; a itself when the two are the same.
template <std::size_t N>
LineFoot<N> GRPDLN(const FloatVector<N>& p, const FloatVector<N>& a, const FloatVector<N>& b) {
  float square = 0, along = 0;
  for (std::size_t i = 0; i < N; ++i) {
    square += (b[i] - a[i]) * (b[i] - a[i]);
    along += (b[i] - a[i]) * (p[i] - a[i]);
  }
  LineFoot<N> result{};
  result.t = square > 0 ? along / square : 0;
  for (std::size_t i = 0; i < N; ++i) result.foot[i] = result.t * b[i] + (1 - result.t) * a[i];
  result.distance = GRDIST(result.foot, p);
  return result;
}

// Local coordinates of X: rotation * X + translation. The rows of the rotation are the local axes.
struct LocalSystem {
  std::array<float, 9> rotation;
  Point translation;
};

// Origin p0, x towards p1, p2 in the xy-plane. Fails when a side or the sine of the angle
// between them is not above the tolerance.
Status GRLCSY(const Point& p0, const Point& p1, const Point& p2, float tolerance,
              LocalSystem& system);

// C = A B, with A of n rows and l columns and B of l rows and m columns. C must not overlap them.
void GRMMUL(std::span<const float> a, std::span<const float> b, std::span<float> c, int n, int l,
            int m);

// Transposes an n x n matrix in place.
void GRTRNS(std::span<float> a, int n);

// Sorts keys, which are not negative, in ascending order, each with its datum; equal keys keep
// their order. Fails, with nothing moved, when a key is negative.
Status GRRSRT(std::span<int> keys, std::span<int> data);

}  // namespace korvelt

#include "numerics/geometry.h"

#include <algorithm>
#include <cassert>
#include <tuple>
#include <utility>
#include <vector>

namespace korvelt {
namespace {

Point difference(const Point& a, const Point& b) { return {a[0] - b[0], a[1] - b[1], a[2] - b[2]}; }

float length(const Point& a) { return std::sqrt(GRSDOT(a, a)); }

Plane planeThrough(const Point& p, const Point& normal) {
  return {normal[0], normal[1], normal[2], GRSDOT(normal, p)};
}

template <typename Better>
float extreme(std::span<const float> values, int step, Better better) {
  if (values.empty()) return 0;
  float best = values[0];
  if (step <= 0) return best;
  for (std::size_t i = 0; i < values.size(); i += static_cast<std::size_t>(step))
    if (better(values[i], best)) best = values[i];
  return best;
}

}  // namespace

float GRSDOT(std::span<const float> x, std::span<const float> y) {
  assert(x.size() == y.size());
  float sum = 0;
  for (std::size_t i = 0; i < x.size(); ++i) sum += x[i] * y[i];
  return sum;
}

float GRDIST(std::span<const float> a, std::span<const float> b) {
  assert(a.size() == b.size());
  float sum = 0;
  for (std::size_t i = 0; i < a.size(); ++i) sum += (a[i] - b[i]) * (a[i] - b[i]);
  return std::sqrt(sum);
}

Point GRCROS(const Point& a, const Point& b) {
  return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}

float GRSMIN(std::span<const float> values, int step) {
  return extreme(values, step, std::less<>());
}

float GRSMAX(std::span<const float> values, int step) {
  return extreme(values, step, std::greater<>());
}

Status GRPLN2(const Point& p1, const Point& p2, float tolerance, Plane& plane) {
  plane = {};
  const Point side = difference(p2, p1);
  const float size = length(side);
  if (!(size >= tolerance && size > 0)) return Status::Failed;
  plane = planeThrough(p1, GRUNIT(side));
  return Status::Ok;
}

Status GRPLN3(const Point& p1, const Point& p2, const Point& p3, float lengthTolerance,
              float angleTolerance, Plane& plane) {
  plane = {};
  const Point sides[] = {difference(p3, p2), difference(p3, p1), difference(p2, p1)};
  // Every pair gives a normal to the same side.
  for (const auto& [first, second] : {std::pair{0, 1}, {0, 2}, {1, 2}}) {
    if (!(length(sides[first]) >= lengthTolerance && length(sides[second]) >= lengthTolerance))
      continue;
    const Point normal = GRCROS(GRUNIT(sides[first]), GRUNIT(sides[second]));
    const float sine = length(normal);
    if (!(sine >= angleTolerance && sine > 0)) continue;
    plane = planeThrough(p1, GRUNIT(normal));
    return Status::Ok;
  }
  return Status::Failed;
}

Status GRLCSY(const Point& p0, const Point& p1, const Point& p2, float tolerance,
              LocalSystem& system) {
  const Point towards1 = difference(p1, p0), towards2 = difference(p2, p0);
  if (!(length(towards1) > tolerance && length(towards2) > tolerance)) return Status::Failed;
  const Point x = GRUNIT(towards1);
  const Point normal = GRCROS(x, GRUNIT(towards2));
  if (!(length(normal) > tolerance)) return Status::Failed;
  const Point z = GRUNIT(normal);
  const Point y = GRCROS(z, x);
  for (std::size_t i = 0; i < 3; ++i) {
    system.rotation[3 * i] = x[i];
    system.rotation[3 * i + 1] = y[i];
    system.rotation[3 * i + 2] = z[i];
  }
  system.translation = {-GRSDOT(x, p0), -GRSDOT(y, p0), -GRSDOT(z, p0)};
  return Status::Ok;
}

void GRMMUL(std::span<const float> a, std::span<const float> b, std::span<float> c, int n, int l,
            int m) {
  for (int j = 0; j < m; ++j) {
    for (int i = 0; i < n; ++i) {
      float sum = 0;
      for (int k = 0; k < l; ++k) sum += a[i + k * n] * b[k + j * l];
      c[i + j * n] = sum;
    }
  }
}

void GRTRNS(std::span<float> a, int n) {
  for (int j = 0; j < n; ++j)
    for (int i = j + 1; i < n; ++i) std::swap(a[i + j * n], a[j + i * n]);
}

Status GRRSRT(std::span<int> keys, std::span<int> data) {
  assert(keys.size() == data.size());
  if (std::any_of(keys.begin(), keys.end(), [](int key) { return key < 0; })) return Status::Failed;
  std::vector<std::pair<int, int>> pairs(keys.size());
  for (std::size_t i = 0; i < keys.size(); ++i) pairs[i] = {keys[i], data[i]};
  std::stable_sort(pairs.begin(), pairs.end(),
                   [](const auto& a, const auto& b) { return a.first < b.first; });
  for (std::size_t i = 0; i < keys.size(); ++i) std::tie(keys[i], data[i]) = pairs[i];
  return Status::Ok;
}

}  // namespace korvelt

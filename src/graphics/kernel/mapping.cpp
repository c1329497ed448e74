#include "graphics/kernel/mapping.h"

#include "graphics/kernel/kernel.h"
#include "numerics/angles.h"

namespace korvelt {
namespace {

Rotation composed(const Rotation& after, const Rotation& first) {
  Rotation result;
  const auto column = [&first](double SpacePoint::*c) {
    return SpacePoint{first.rows[0].*c, first.rows[1].*c, first.rows[2].*c};
  };
  for (int i = 0; i < 3; ++i)
    result.rows[i] = {dot(after.rows[i], column(&SpacePoint::x)),
                      dot(after.rows[i], column(&SpacePoint::y)),
                      dot(after.rows[i], column(&SpacePoint::z))};
  return result;
}

double mapped(double value, const Range& from, const Range& to) {
  return to.low + (value - from.low) * to.width() / from.width();
}

// The depth of the page.
constexpr Range depth{0, 1};

}  // namespace

void GXSWIN(const Rectangle& onPage) {
  endLine();
  kernel().page = onPage;
}

void GXSVP3(const Box& world) {
  endLine();
  kernel().world = world;
}

SpacePoint GXW2VP(SpacePoint p) {
  const Kernel& k = kernel();
  return {mapped(p.x, k.page.x, k.world.x), mapped(p.y, k.page.y, k.world.y),
          mapped(p.z, depth, k.world.z)};
}

SpacePoint GXVP2W(SpacePoint p) {
  const Kernel& k = kernel();
  return {mapped(p.x, k.world.x, k.page.x), mapped(p.y, k.world.y, k.page.y),
          mapped(p.z, k.world.z, depth)};
}

void GXSTRM(Compose mode) { kernel().compose = mode; }

void GXRSTR() { GXPTRM({}); }

void GXROTA(double degrees, int axis) {
  const double angle = degrees * degree;
  const double c = std::cos(angle), s = std::sin(angle);
  Rotation change;
  if (axis == 1) change.rows = {{{1, 0, 0}, {0, c, -s}, {0, s, c}}};
  if (axis == 2) change.rows = {{{c, 0, s}, {0, 1, 0}, {-s, 0, c}}};
  if (axis == 3) change.rows = {{{c, -s, 0}, {s, c, 0}, {0, 0, 1}}};
  endLine();
  Rotation& current = kernel().transformation;
  current =
      kernel().compose == Compose::Model ? composed(current, change) : composed(change, current);
}

const Rotation& GXQTRM() { return kernel().transformation; }

void GXPTRM(const Rotation& transformation) {
  endLine();
  kernel().transformation = transformation;
}

void GXPSHT() { kernel().stack.push_back(kernel().transformation); }

void GXPOPT() {
  std::vector<Rotation>& stack = kernel().stack;
  if (stack.empty()) return;
  GXPTRM(stack.back());
  stack.pop_back();
}

SpacePoint GXTR3D(SpacePoint p) {
  const auto& rows = kernel().transformation.rows;
  return {dot(rows[0], p), dot(rows[1], p), dot(rows[2], p)};
}

// The inverse of a rotation is its transpose.
SpacePoint GXITR3(SpacePoint p) {
  const auto& rows = kernel().transformation.rows;
  return p.x * rows[0] + p.y * rows[1] + p.z * rows[2];
}

PagePoint onPage(SpacePoint inWorld) {
  const SpacePoint p = GXVP2W(GXTR3D(inWorld));
  return {p.x, p.y};
}

}  // namespace korvelt

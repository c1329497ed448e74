#include "graphics/kernel/mapping.h"

#include <numbers>

#include "graphics/kernel/kernel.h"

namespace korvelt {
namespace {

// The rotation and the translation of `after` follow those of `first`.
Motion composed(const Motion& after, const Motion& first) {
  Motion result;
  const auto column = [&first](double SpacePoint::*c) {
    return SpacePoint{first.rows[0].*c, first.rows[1].*c, first.rows[2].*c};
  };
  for (int i = 0; i < 3; ++i)
    result.rows[i] = {dot(after.rows[i], column(&SpacePoint::x)),
                      dot(after.rows[i], column(&SpacePoint::y)),
                      dot(after.rows[i], column(&SpacePoint::z))};
  result.translation = {dot(after.rows[0], first.translation) + after.translation.x,
                        dot(after.rows[1], first.translation) + after.translation.y,
                        dot(after.rows[2], first.translation) + after.translation.z};
  return result;
}

void apply(const Motion& change) {
  endLine();
  Motion& current = kernel().transformation;
  current =
      kernel().compose == Compose::Model ? composed(current, change) : composed(change, current);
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

void GXSVP2(const Rectangle& world) { GXSVP3({world.x, world.y, kernel().world.z}); }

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

void GXSCLP(bool clip) { kernel().clip = clip; }

void GXSTRM(Compose mode) { kernel().compose = mode; }

void GXRSTR() { GXPTRM({}); }

void GXTRAN(SpacePoint by) {
  Motion change;
  change.translation = by;
  apply(change);
}

void GXROTA(double degrees, int axis) {
  const double angle = degrees * std::numbers::pi / 180;
  const double c = std::cos(angle), s = std::sin(angle);
  Motion change;
  if (axis == 1) change.rows = {{{1, 0, 0}, {0, c, -s}, {0, s, c}}};
  if (axis == 2) change.rows = {{{c, 0, s}, {0, 1, 0}, {-s, 0, c}}};
  if (axis == 3) change.rows = {{{c, -s, 0}, {s, c, 0}, {0, 0, 1}}};
  apply(change);
}

const Motion& GXQTRM() { return kernel().transformation; }

void GXPTRM(const Motion& transformation) {
  endLine();
  kernel().transformation = transformation;
}

void GXPSHT() { kernel().stack.push_back(kernel().transformation); }

void GXPOPT() {
  std::vector<Motion>& stack = kernel().stack;
  if (stack.empty()) return;
  GXPTRM(stack.back());
  stack.pop_back();
}

SpacePoint GXTR3D(SpacePoint p) {
  const Motion& m = kernel().transformation;
  return SpacePoint{dot(m.rows[0], p), dot(m.rows[1], p), dot(m.rows[2], p)} + m.translation;
}

SpacePoint GXITR3(SpacePoint transformed) {
  const Motion& m = kernel().transformation;
  const SpacePoint p = transformed - m.translation;  // the inverse of a rotation is its transpose
  return p.x * m.rows[0] + p.y * m.rows[1] + p.z * m.rows[2];
}

PagePoint onPage(SpacePoint inWorld) {
  const SpacePoint p = GXVP2W(GXTR3D(inWorld));
  return {p.x, p.y};
}

}  // namespace korvelt

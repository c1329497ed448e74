#include "frame/scf/brace_gap.h"

#include <algorithm>
#include <cmath>

#include "frame/model/joints.h"
#include "frame/model/members.h"
#include "frame/model/tables.h"
#include "numerics/angles.h"
#include "numerics/geometry.h"
#include "physics/joints/joint.h"

namespace korvelt {
namespace {

// A member as it leaves the joint.
struct Leaving {
  Point direction{}, offset{};  // the eccentricity at the joint
  MemberTube tube{};
};

Leaving leave(int member, int joint) {
  const int here = MEMEND(member, joint) - 1;
  Point way = wayAlong(member);
  if (here == 1)
    for (float& each : way) each = -each;
  return {GRUNIT(way), FGTMEC(member)[here], CJMDAT(member, static_cast<float>(here))};
}

double angleBetween(const Point& a, const Point& b) {
  return std::acos(std::clamp<double>(GRSDOT(a, b), -1, 1));
}

// Where a brace meets the chord.
struct Footprint {
  double angle = 0;               // to the chord, 10 to 170 degrees
  Point normal{};                 // of the plane of brace and chord
  double along = 0, outside = 0;  // its offset along the chord, and out of the plane
  double centre = 0, half = 0;    // on the chord's surface, along the chord

  Footprint(const Leaving& brace, const Leaving& chord)
      : angle(angleBetween(brace.direction, chord.direction)),
        normal(GRUNIT(GRCROS(chord.direction, brace.direction))) {
    Point offset = brace.offset;  // from the chord, which may stand beside the joint, too
    for (int k = 0; k < 3; ++k) offset[k] -= chord.offset[k];
    along = GRSDOT(offset, chord.direction);
    outside = std::abs(GRSDOT(offset, normal));
    const Point across = GRUNIT(GRCROS(normal, chord.direction));
    const double height = chord.tube.diameter / 2 - GRSDOT(offset, across);
    centre = along + height * std::cos(angle) / std::sin(angle);
    half = brace.tube.diameter / 2 / std::sin(angle);
  }

  // Whether it stands beside the chord.
  bool isOutside(const Leaving& brace, const Leaving& chord) const {
    return outside > 0.6 * chord.tube.diameter - 0.5 * brace.tube.diameter;
  }
};

// Whether the first brace runs through: the thicker one does, or else the wider one, or else the
// one that leans more. Where nothing tells them apart, either may; then both count as if they did,
// which is the worse case.
bool runsThrough(const Leaving& a, const Leaving& b, double angleA, double angleB) {
  if (std::abs(a.tube.thickness - b.tube.thickness) >= a.tube.thickness / 10000)
    return a.tube.thickness > b.tube.thickness;
  if (std::abs(a.tube.diameter - b.tube.diameter) >= a.tube.diameter / 10000)
    return a.tube.diameter > b.tube.diameter;
  return std::sin(angleA) < std::sin(angleB) + 1e-4;
}

}  // namespace

std::optional<BraceGap> CJBGCP(int brace1, int brace2, int chord, int joint) {
  if (CJMCOM(brace1, brace2) != joint || CJMCOM(brace1, chord) != joint ||
      CJMCOM(brace2, chord) != joint)
    return {};
  const Leaving a = leave(brace1, joint), b = leave(brace2, joint), c = leave(chord, joint);
  const Footprint footA(a, c), footB(b, c);
  const auto isFlat = [](double angle) { return angle < 10 * degree || angle > 170 * degree; };
  if (isFlat(footA.angle) || isFlat(footB.angle)) return {};
  if (a.tube.diameter <= 0 || b.tube.diameter <= 0 || c.tube.diameter <= 0) return {};
  if (footA.isOutside(a, c) || footB.isOutside(b, c)) return {};
  if (angleBetween(footA.normal, footB.normal) > 45 * degree) return {};

  // The brace that leans along the chord stands behind the other one; of parallel ones the one that
  // does so.
  const double lean = std::cos(footA.angle) - std::cos(footB.angle);
  const bool areParallel = std::abs(lean) < 1e-4;
  const bool firstIsBehind = areParallel ? footA.centre > footB.centre : lean > 0;
  const Footprint &behind = firstIsBehind ? footA : footB, &before = firstIsBehind ? footB : footA;
  const double distance = behind.centre - behind.half - before.centre - before.half;
  BraceGap gap{.gap = static_cast<float>(distance)};
  if (distance >= 0) return gap;

  gap.overlap = runsThrough(a, b, footA.angle, footB.angle) ? 1.0f : 0.5f;
  BraceOverlap numbers;
  if (BROVLP(a.tube.diameter, b.tube.diameter, footA.angle, footB.angle, distance, numbers) !=
      Status::Ok)
    return gap;
  gap.thickness = std::min(a.tube.thickness, b.tube.thickness);
  gap.freeLength = static_cast<float>(numbers.freeLength);
  gap.fullLength = static_cast<float>(numbers.fullLength);
  gap.commonWidth = static_cast<float>(numbers.commonWidth);
  return gap;
}

}  // namespace korvelt

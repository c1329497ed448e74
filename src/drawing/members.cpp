// Members as solids: tubes, cones and prisms, made of faces with four corners.
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "drawing/polygon_store.h"
#include "drawing/solids.h"
#include "drawing/state.h"

namespace korvelt {
namespace {

// Where the rings along a member stand, as shares of its length. Slender members have most of them
// near their ends, where they meet others.
class RingPlaces {
 public:
  RingPlaces(double length, double size) {
    const double ratio = length / size;
    outer_ = ratio <= 3 ? 0.45 : ratio < 6 ? 0.7 - ratio / 12 : 0.2;
  }
  double operator()(int ring, int rings) const {
    constexpr double end = 0.45;  // this share of the rings stands at each end
    const double t = static_cast<double>(ring) / rings;
    if (t <= end) return t * outer_ / end;
    if (t <= 1 - end) return outer_ + (t - end) * (1 - 2 * outer_) / (1 - 2 * end);
    return 1 - (1 - t) * outer_ / end;
  }

 private:
  double outer_;
};

double windowDiagonal() {
  const Box& window = drawing().selected->window;
  return std::hypot(window.x.width(), window.y.width());
}

// The axis of the world that is most across the direction.
SpacePoint axisAcross(SpacePoint d) {
  const double x = std::abs(d.x), y = std::abs(d.y), z = std::abs(d.z);
  if (z < std::min(x, y)) return {0, 0, 1};
  return x <= y ? SpacePoint{1, 0, 0} : SpacePoint{0, 1, 0};
}

}  // namespace

bool PVDTUB(int object, SpacePoint start, SpacePoint end, double radius) {
  return PVDCNS(object, start, end, radius, radius);
}

bool PVDCNS(int object, SpacePoint start, SpacePoint end, double startRadius, double endRadius) {
  if (lacks(Need::DisplayDrawn, "PVDCNS")) return false;
  if (!(startRadius > 0 && endRadius > 0)) return false;
  const double memberLength = length(end - start);
  if (!(memberLength > 0)) return false;
  const SpacePoint along = unit(end - start);
  const SpacePoint u = unit(cross(along, axisAcross(along))), v = unit(cross(along, u));

  std::vector<SpacePoint> box;
  for (const auto& [centre, radius] : {std::pair(start, startRadius), std::pair(end, endRadius)})
    for (const double a : {-1.42, 1.42})
      for (const double b : {-1.42, 1.42}) box.push_back(centre + radius * (a * u + b * v));
  addToExtent(box);
  if (isOutside(box)) return true;

  const double scale = facetScale() / windowDiagonal(), radius = (startRadius + endRadius) / 2;
  const int around = facets(scale * 2000 * radius, 7, 250);
  const int rings = facets(scale * 75 * memberLength, 1, 150);
  const RingPlaces places(memberLength, radius);
  std::vector<SpacePoint> directions;
  for (int k = 0; k <= around; ++k) {
    const double angle = 2 * std::numbers::pi * k / around;
    directions.push_back(std::cos(angle) * u + std::sin(angle) * v);
  }
  const ShapeLook look{colourOf(ObjectKind::PolygonSurface), {}};
  double from = 0;
  for (int ring = 1; ring <= rings; ++ring) {
    const double to = places(ring, rings);
    const auto corner = [&](double share, int k) {
      return start + share * (end - start) +
             (startRadius + share * (endRadius - startRadius)) * directions[k];
    };
    for (int k = 1; k <= around; ++k)
      putShape(object,
               std::array{corner(from, k - 1), corner(from, k), corner(to, k), corner(to, k - 1)},
               look);
    from = to;
  }
  return true;
}

bool PVDPRS(int object, SpacePoint start, SpacePoint end, SpacePoint up,
            std::span<const SectionPlate> plates) {
  if (lacks(Need::DisplayDrawn, "PVDPRS")) return false;
  double area = 0, centreY = 0, centreZ = 0, longest = 0;
  const auto widthOf = [](const SectionPlate& p) { return std::hypot(p.y2 - p.y1, p.z2 - p.z1); };
  for (const SectionPlate& plate : plates) {
    const double part = plate.thickness * widthOf(plate);
    area += part;
    centreY += part * (plate.y1 + plate.y2) / 2;
    centreZ += part * (plate.z1 + plate.z2) / 2;
    longest = std::max(longest, widthOf(plate));
  }
  const double memberLength = length(end - start);
  if (!(longest > 0) || !(memberLength > 0)) return false;
  if (area > 0) {
    centreY /= area;
    centreZ /= area;
  }
  const SpacePoint along = unit(end - start);
  const SpacePoint y = unit(cross(unit(up), along)), z = unit(cross(along, y));
  const int rings = 2 * facets(facetScale() * memberLength / longest, 1, 500);
  const RingPlaces places(memberLength, longest);
  for (const SectionPlate& plate : plates) {
    if (widthOf(plate) == 0) continue;
    const SpacePoint a = (plate.y1 - centreY) * y + (plate.z1 - centreZ) * z;
    const SpacePoint b = (plate.y2 - centreY) * y + (plate.z2 - centreZ) * z;
    SpacePoint from = start;
    for (int ring = 1; ring <= rings; ++ring) {
      const SpacePoint to = start + places(ring, rings) * (end - start);
      PVDPOL(object, std::array{from + a, from + b, to + b, to + a}, PolygonStyle::Filled);
      from = to;
    }
  }
  return true;
}

}  // namespace korvelt

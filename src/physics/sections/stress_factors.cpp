#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/refusal.h"
#include "physics/sections/section.h"
#include "physics/sections/section_shape.h"

namespace korvelt {

namespace {

// Where the place of a stress point on the section comes from.
enum class PointRule {
  Own,     // the layout of the type; the stored points don't count
  Stored,  // wherever it is
  Layout,  // stored, but only for the numbers that the type's layout has
  Wall,    // stored, but only if it lies on a wall
};

struct TypeRule {
  std::string_view type;
  PointRule rule;
};

constexpr TypeRule rules[] = {{"GBARM", PointRule::Own},     {"GPIPE", PointRule::Own},
                              {"GBEAMG", PointRule::Stored}, {"GDOBO", PointRule::Stored},
                              {"GUSYI", PointRule::Layout},  {"GIORH", PointRule::Layout},
                              {"GIORHR", PointRule::Layout}, {"GLSECR", PointRule::Wall},
                              {"GCHANR", PointRule::Wall},   {"GBOX", PointRule::Wall}};

// Points on the outside count as on the wall, whatever rounding did to them.
bool isOnWall(const StressSection& section, SectionPoint point) {
  const SectionShape shape = *sectionShape(section.type, section.dimensions);
  const std::vector<SectionWall> walls = shape.walls();
  const SectionPoint centre = centroidOf(walls, section.properties.area);
  const double y = centre.y + (shape.mirrored ? -point.y : point.y), z = centre.z + point.z;
  const double room = 1e-4 * std::max(shape.height, shape.bottomWidth);
  return std::any_of(walls.begin(), walls.end(), [&](const SectionWall& wall) {
    return wall.left - room <= y && y <= wall.right + room && wall.low - room <= z &&
           z <= wall.high + room;
  });
}

// The stress point's place, if it has one.
std::optional<SectionPoint> placeOf(const StressSection& section, PointRule rule, int point) {
  const auto at = [&](const std::vector<SectionPoint>& points) -> std::optional<SectionPoint> {
    if (point < 1 || point > static_cast<int>(points.size())) return std::nullopt;
    return points[point - 1];
  };
  const std::optional<SectionPoint> stored = at(section.points);
  if (rule == PointRule::Stored || !stored) return stored;
  if (rule == PointRule::Wall) return isOnWall(section, *stored) ? stored : std::nullopt;
  const std::optional<SectionPoint> own = at(stressPoints(section.type, section.dimensions));
  if (rule == PointRule::Layout) return own ? stored : std::nullopt;
  return own ? own : SectionPoint{};  // beyond the layout of a bar: at the centroid
}

// Also for axes that are not the principal ones. What has no stiffness has no stress.
StressFactors factorsAt(const SectionProperties& p, SectionPoint at) {
  const auto ratio = [](double a, double b) { return b > 0 ? a / b : 0; };
  const double axial = ratio(1, p.area);
  if (p.inertiaYZ == 0) return {axial, ratio(-at.z, p.inertiaY), ratio(-at.y, p.inertiaZ)};
  const double determinant = p.inertiaY * p.inertiaZ - p.inertiaYZ * p.inertiaYZ;
  return {axial, ratio(p.inertiaYZ * at.y - p.inertiaZ * at.z, determinant),
          ratio(p.inertiaYZ * at.z - p.inertiaY * at.y, determinant)};
}

}  // namespace

Status FTSDRV(const StressSection& section, int position, int point, StressFactors& factors) {
  const auto rule = std::find_if(std::begin(rules), std::end(rules),
                                 [&](const TypeRule& r) { return r.type == section.type; });
  if (rule == std::end(rules)) {
    line("Force to stress transformation is not available");
    fill("for section type $$$$$$$$ in position $$", section.type, position);
    return Status::Failed;
  }
  if (section.type == "GLSECR" && sectionShape(section.type, section.dimensions)->mirrored) {
    line("Force to stress transformation is not available");
    fill("for section type $$$$$$$$ with web located in", section.type);
    return refuse("positive local y-direction");
  }
  const std::optional<SectionPoint> place = placeOf(section, rule->rule, point);
  factors = place ? factorsAt(section.properties, *place) : StressFactors{};
  return Status::Ok;
}

}  // namespace korvelt

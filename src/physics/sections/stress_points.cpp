#include <cmath>
#include <numbers>

#include "physics/sections/section.h"
#include "physics/sections/section_shape.h"

namespace korvelt {

namespace {

std::vector<SectionPoint> barPoints(const SectionShape& s) {
  const double top = s.topWidth / 2, bottom = s.bottomWidth / 2;
  const double low =
      -s.height * (2 * s.topWidth + s.bottomWidth) / (3 * (s.topWidth + s.bottomWidth));
  const double high = s.height + low;
  const double middle = std::lerp(bottom, top, -low / s.height);
  return {{middle, 0},    {top, high}, {0, high},     {-top, high}, {-middle, 0},
          {-bottom, low}, {0, low},    {bottom, low}, {0, 0}};
}

std::vector<SectionPoint> pipePoints(const SectionShape& s) {
  std::vector<SectionPoint> points;
  for (int i = 0; i < 24; ++i) {
    // On the axes one of them is exactly 0.
    const double angle = i * std::numbers::pi / 12;
    points.push_back({i % 12 == 6 ? 0 : std::cos(angle) * s.height / 2,
                      i % 12 == 0 ? 0 : std::sin(angle) * s.height / 2});
  }
  return points;
}

// The others lie on the middle lines of the walls; `z` and the rest count from the centroid.
std::vector<SectionPoint> walledPoints(const SectionShape& s, bool outside) {
  const std::vector<SectionWall> walls = s.walls();
  const SectionPoint c = centroidOf(walls, areaOf(walls));
  const double bottom = s.bottomFlange / 2 - c.z, overBottom = s.bottomFlange - c.z;
  const double top = s.height - s.topFlange / 2 - c.z, underTop = s.height - s.topFlange - c.z;
  switch (s.kind) {
    case SectionKind::Angle: {
      const double tip = s.bottomWidth - c.y, web = s.web / 2 - c.y;
      return {{tip, bottom},
              {tip / 2, bottom},
              {0, bottom},
              {s.web - c.y, bottom},
              {web, bottom},
              {web, overBottom},
              {web, 0},
              {web, (overBottom + s.height - c.z) / 2},
              {web, s.height - c.z}};
    }
    case SectionKind::Channel: {
      const double tip = s.bottomWidth - c.y, web = s.web / 2 - c.y, inner = s.web - c.y;
      return {{tip, bottom},     {0, bottom}, {inner, bottom}, {web, bottom},
              {web, overBottom}, {web, 0},    {web, underTop}, {web, top},
              {inner, top},      {0, top},    {tip, top}};
    }
    case SectionKind::Box: {
      const double side = (s.bottomWidth - (outside ? 0 : s.web)) / 2;
      const double inner = s.bottomWidth / 2 - s.web;
      const double high = outside ? s.height - c.z : top, low = outside ? -c.z : bottom;
      return {{side, 0},  {side, underTop},    {side, high},  {inner, high},
              {0, high},  {-inner, high},      {-side, high}, {-side, underTop},
              {-side, 0}, {-side, overBottom}, {-side, low},  {-inner, low},
              {0, low},   {inner, low},        {side, low},   {side, overBottom}};
    }
    default:
      break;
  }
  const double web = s.bottomWidth - s.bottomRight - c.y;
  std::vector<SectionPoint> points{{web + s.topRight, top},
                                   {web, top},
                                   {web + s.topRight - s.topWidth, top},
                                   {web, underTop},
                                   {web, 0},
                                   {web, overBottom},
                                   {web + s.bottomRight, bottom},
                                   {web, bottom},
                                   {-c.y, bottom}};
  if (s.kind == SectionKind::IBeam) {
    const double high = s.height - c.z, low = -c.z;
    points.insert(points.end(), {{s.topWidth / 2, high},
                                 {-s.topWidth / 2, high},
                                 {s.bottomWidth / 2, low},
                                 {-s.bottomWidth / 2, low}});
  }
  return points;
}

}  // namespace

std::vector<SectionPoint> stressPoints(std::string_view type, const SectionDimensions& dimensions,
                                       bool outside) {
  const std::optional<SectionShape> shape = sectionShape(type, dimensions);
  if (!shape) return {};
  if (shape->kind == SectionKind::Bar) return barPoints(*shape);
  if (shape->kind == SectionKind::Pipe) return pipePoints(*shape);
  std::vector<SectionPoint> points = walledPoints(*shape, outside);
  if (shape->mirrored)
    for (SectionPoint& point : points) point.y = -point.y;
  return points;
}

}  // namespace korvelt

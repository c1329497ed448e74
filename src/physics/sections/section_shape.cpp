#include "physics/sections/section_shape.h"

#include <cmath>

namespace korvelt {

std::optional<SectionShape> sectionShape(std::string_view type,
                                         const SectionDimensions& dimensions) {
  const auto d = [&](int word) { return dimensions[word - 1]; };
  const auto symmetric = [](SectionShape shape) {
    shape.topRight = shape.topWidth / 2;
    shape.bottomRight = shape.bottomWidth / 2;
    return shape;
  };
  SectionShape s;
  s.height = d(1);
  s.web = d(2);
  if (type == "GPIPE") {
    s.kind = SectionKind::Pipe;
    s.height = s.topWidth = s.bottomWidth = d(2);
    s.web = d(3);
    s.shearFactorY = d(4), s.shearFactorZ = d(5);
    return s;
  }
  if (type == "GBARM") {
    s.kind = SectionKind::Bar;
    s.topWidth = d(2), s.bottomWidth = d(3);
    s.shearFactorY = d(4), s.shearFactorZ = d(5);
    return s;
  }
  if (type == "GUSYI") {
    s.kind = SectionKind::UnsymmetricalI;
    s.topWidth = d(3), s.topRight = d(4), s.topFlange = d(5);
    s.bottomWidth = d(6), s.bottomRight = d(7), s.bottomFlange = d(8);
    s.shearFactorY = d(9), s.shearFactorZ = d(10);
    return s;
  }
  if (type == "GIORH" || type == "GIORHR") {
    s.kind = SectionKind::IBeam;
    s.topWidth = d(3), s.topFlange = d(4);
    s.bottomWidth = d(5), s.bottomFlange = d(6);
    s.shearFactorY = d(7), s.shearFactorZ = d(8);
    return symmetric(s);
  }
  if (type == "GBOX") {
    s.kind = SectionKind::Box;
    s.bottomFlange = d(3), s.topFlange = d(4);
    s.topWidth = s.bottomWidth = d(5);
    s.shearFactorY = d(6), s.shearFactorZ = d(7);
    return s;
  }
  const bool angle = type == "GLSEC" || type == "GLSECR";
  if (!angle && type != "GCHAN" && type != "GCHANR") return std::nullopt;
  s.kind = angle ? SectionKind::Angle : SectionKind::Channel;
  s.bottomWidth = d(3), s.bottomFlange = d(4);
  if (!angle) s.topWidth = d(3), s.topFlange = d(4);
  s.shearFactorY = d(5), s.shearFactorZ = d(6);
  s.mirrored = std::lround(angle ? d(7) : d(8)) == 1;
  if (angle) s.rootRadius = d(8);
  return s;
}

std::vector<SectionWall> SectionShape::walls() const {
  const double top = height - topFlange;
  const auto flange = [](double left, double width, double low, double thickness) {
    return SectionWall{left, left + width, low, low + thickness, false};
  };
  const auto webAt = [&](double left) {
    return SectionWall{left, left + web, bottomFlange, top, true};
  };
  switch (kind) {
    case SectionKind::Bar:
    case SectionKind::Pipe:
      return {};
    case SectionKind::Angle:
      return {flange(0, bottomWidth, 0, bottomFlange), webAt(0)};
    case SectionKind::Channel:
      return {flange(0, bottomWidth, 0, bottomFlange), webAt(0),
              flange(0, topWidth, top, topFlange)};
    case SectionKind::Box:
      return {flange(0, bottomWidth, 0, bottomFlange), webAt(0), webAt(bottomWidth - web),
              flange(0, topWidth, top, topFlange)};
    case SectionKind::IBeam:
    case SectionKind::UnsymmetricalI:
      break;
  }
  const double middle = bottomWidth - bottomRight;
  return {flange(0, bottomWidth, 0, bottomFlange), webAt(middle - web / 2),
          flange(middle + topRight - topWidth, topWidth, top, topFlange)};
}

double areaOf(const std::vector<SectionWall>& walls) {
  double area = 0;
  for (const SectionWall& wall : walls) area += wall.width() * wall.height();
  return area;
}

SectionPoint centroidOf(const std::vector<SectionWall>& walls, double area) {
  SectionPoint moment;
  for (const SectionWall& wall : walls) {
    const double part = wall.width() * wall.height();
    moment.y += part * (wall.left + wall.right) / 2;
    moment.z += part * (wall.low + wall.high) / 2;
  }
  return {moment.y / area, moment.z / area};
}

}  // namespace korvelt

// What a section is made of: the dimensions by name, and the walls.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "physics/sections/section.h"

namespace korvelt {

enum class SectionKind { Bar, Pipe, Angle, Channel, IBeam, UnsymmetricalI, Box };

// y and z count from the lower left corner: of the bottom flange, or of the outside of the web.
struct SectionWall {
  double left, right, low, high;
  bool upright;  // a web, not a flange

  double width() const { return right - left; }
  double height() const { return high - low; }
  double thickness() const { return upright ? width() : height(); }
  double length() const { return upright ? height() : width(); }
};

struct SectionShape {
  SectionKind kind = SectionKind::Bar;
  double height = 0;
  double web = 0;                          // its thickness; of a pipe that of the wall
  double topWidth = 0, bottomWidth = 0;    // a pipe: its diameter
  double topRight = 0, bottomRight = 0;    // of these, right of the web's middle
  double topFlange = 0, bottomFlange = 0;  // their thicknesses
  double shearFactorY = 0, shearFactorZ = 0;
  double rootRadius = 0;  // of an angle
  bool mirrored = false;  // the web of an angle or channel is on the right

  // Bottom flange, web or webs, top flange; as if not mirrored. None for bars and pipes.
  std::vector<SectionWall> walls() const;
};

// Nothing for a type without dimensions of its own, or one that there is not.
std::optional<SectionShape> sectionShape(std::string_view type,
                                         const SectionDimensions& dimensions);

// Where the centroid of the walls is, for this area.
SectionPoint centroidOf(const std::vector<SectionWall>& walls, double area);
double areaOf(const std::vector<SectionWall>& walls);

}  // namespace korvelt

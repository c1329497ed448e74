#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/messages.h"
#include "base/refusal.h"
#include "numerics/constants.h"
#include "numerics/powers.h"
#include "physics/sections/section.h"
#include "physics/sections/section_shape.h"

namespace korvelt {

namespace {

using std::numbers::pi;

// The first moment of the part of a strip from `a` to `b` that is above 0.
double momentAbove(double a, double b) {
  return (square(std::max(b, 0.0)) - square(std::max(a, 0.0))) / 2;
}

// All that follows from the walls alone.
SectionProperties fromWalls(const SectionShape& shape, const std::vector<SectionWall>& walls) {
  SectionProperties p;
  p.area = areaOf(walls) + (1 - pi / 4) * square(shape.rootRadius);
  const SectionPoint centre = centroidOf(walls, p.area);
  p.centroidY = centre.y;
  p.centroidZ = centre.z;
  double farY = 0, farZ = 0, flanges = 0, webs = 0;
  for (const SectionWall& wall : walls) {
    const double left = wall.left - centre.y, right = wall.right - centre.y;
    const double low = wall.low - centre.z, high = wall.high - centre.z;
    const double y = (left + right) / 2, z = (low + high) / 2;
    const double area = wall.width() * wall.height();
    p.inertiaY += area * (square(wall.height()) / 12 + z * z);
    p.inertiaZ += area * (square(wall.width()) / 12 + y * y);
    p.inertiaYZ += area * y * z;
    p.staticY += wall.width() * momentAbove(low, high);
    p.staticZ += wall.height() * momentAbove(left, right);
    farY = std::max({farY, -left, right});
    farZ = std::max({farZ, -low, high});
    (wall.upright ? webs : flanges) += wall.thickness();
  }
  p.modulusY = p.inertiaY / farZ;
  p.modulusZ = p.inertiaZ / farY;
  p.shearAreaY = p.inertiaZ * flanges * shape.shearFactorY / p.staticZ;
  p.shearAreaZ = p.inertiaY * webs * shape.shearFactorZ / p.staticY;
  return p;
}

// Torsion of an open section of thin walls. With one thickness t the walls count without their
// corners, which are `corners` * t long; rolled sections with several are stiffer by a factor.
void setOpenTorsion(const std::vector<SectionWall>& walls, double corners, double factor,
                    SectionProperties& p) {
  double sum = 0, thickest = 0, thinnest = infinity;
  for (const SectionWall& wall : walls) {
    sum += wall.length() * cube(wall.thickness());
    thickest = std::max(thickest, wall.thickness());
    thinnest = std::min(thinnest, wall.thickness());
  }
  const bool even = thickest - thinnest <= 1e-6 * thickest;
  p.torsionConstant = (even ? sum - corners * square(square(thickest)) : factor * sum) / 3;
  p.torsionModulus = p.torsionConstant / thickest;
}

// An angle, with its root.
void setAngleTorsion(const SectionShape& s, SectionProperties& p) {
  const double ty = s.web, tz = s.bottomFlange, r = s.rootRadius;
  const double root = 2 * (ty + tz - std::sqrt(2 * ty * tz + 4 * r * (2 * r + ty + tz))) + 6 * r;
  const bool upright = tz <= ty;  // the thicker leg goes through
  const double b1 = upright ? s.height : s.bottomWidth, t1 = upright ? ty : tz;
  const double b2 = upright ? s.bottomWidth - ty : s.height - tz, t2 = upright ? tz : ty;
  p.torsionConstant = cube(t1) * (b1 - 0.63 * t1 * (1 - std::pow(t1 / b1, 4) / 12)) / 3 +
                      cube(t2) * (b2 - 0.315 * t2 * (1 - std::pow(t2 / b2, 4) / 192)) / 3 +
                      (0.07 + 0.076 * r / t1) * (t2 / t1) * std::pow(root, 4);
  p.torsionModulus = p.torsionConstant / root;
}

void setBoxTorsion(const SectionShape& s, SectionProperties& p) {
  const double height = s.height - (s.bottomFlange + s.topFlange) / 2;  // of the middle line
  const double width = s.bottomWidth - s.web;
  const double enclosed = height * width;
  p.torsionConstant =
      4 * square(enclosed) / (2 * height / s.web + width / s.bottomFlange + width / s.topFlange);
  p.torsionModulus = (height + width) * p.torsionConstant / enclosed;
}

// The shear centre of an I section whose flanges may stand off to different sides.
void setUnsymmetricalShearCentre(const SectionShape& s, SectionProperties& p) {
  const double offset = p.centroidY - (s.bottomWidth - s.bottomRight);  // of the centroid
  const double half = (s.height - (s.topFlange + s.bottomFlange) / 2) / 2;
  const double determinant = p.inertiaY * p.inertiaZ - square(p.inertiaYZ);
  // What shear along y and z makes of a flange.
  const auto bending = [&](double width, double right) {
    const double left = width - right, reach = right - offset;
    return (cube(right) + cube(left)) / 3 - reach * square(right) - (width - reach) * square(left);
  };
  const auto skew = [](double width, double right) {
    return square(right) - square(width - right);
  };
  const double low = p.centroidZ - s.bottomFlange / 2;
  const double high = s.height - s.topFlange / 2 - p.centroidZ;
  p.shearCentreY = s.bottomFlange * half / determinant *
                       (bending(s.bottomWidth, s.bottomRight) * p.inertiaYZ -
                        low * p.inertiaZ * skew(s.bottomWidth, s.bottomRight)) -
                   offset;
  p.shearCentreZ = -low - s.topFlange * half / determinant *
                              (bending(s.topWidth, s.topRight) * p.inertiaY +
                               high * p.inertiaYZ * skew(s.topWidth, s.topRight));
}

double channelShearCentre(const SectionShape& s, const SectionProperties& p) {
  const double width = s.bottomWidth - s.web / 2, height = s.height - s.bottomFlange;
  const double beyondWeb =
      s.bottomFlange == s.web
          ? square(width * height) * s.bottomFlange / (4 * p.inertiaY)
          : square(width) * s.bottomFlange / (2 * width * s.bottomFlange + height * s.web / 3);
  return -(p.centroidY - s.web / 2 + beyondWeb);
}

SectionProperties walledProperties(const SectionShape& s) {
  const std::vector<SectionWall> walls = s.walls();
  SectionProperties p = fromWalls(s, walls);
  const double tb = s.bottomFlange, tt = s.topFlange;
  if (s.kind != SectionKind::Angle && s.kind != SectionKind::UnsymmetricalI) p.inertiaYZ = 0;
  switch (s.kind) {
    case SectionKind::Angle:
      setAngleTorsion(s, p);
      p.shearCentreY = s.web / 2 - p.centroidY;
      p.shearCentreZ = tb / 2 - p.centroidZ;
      break;
    case SectionKind::Channel:
      setOpenTorsion(walls, 2.6, 1.12, p);
      p.shearCentreY = channelShearCentre(s, p);
      break;
    case SectionKind::Box:
      setBoxTorsion(s, p);
      p.shearCentreZ =
          s.height - tt / 2 - p.centroidZ - tb * (s.height - (tb + tt) / 2) / (tb + tt);
      break;
    case SectionKind::IBeam: {
      setOpenTorsion(walls, 1.2, 1.3, p);
      const double top = tt * cube(s.topWidth), bottom = tb * cube(s.bottomWidth);
      p.shearCentreZ = ((s.height - tt / 2) * top + tb / 2 * bottom) / (top + bottom) - p.centroidZ;
      break;
    }
    default:
      setOpenTorsion(walls, 2.6, 1.1, p);
      setUnsymmetricalShearCentre(s, p);
  }
  if (s.mirrored) {
    p.inertiaYZ = -p.inertiaYZ;
    p.shearCentreY = -p.shearCentreY;
    p.centroidY = s.bottomWidth - p.centroidY;
  }
  return p;
}

SectionProperties pipeProperties(const SectionShape& s) {
  const double outer = s.height, inner = outer - 2 * s.web;
  SectionProperties p;
  p.area = pi * s.web * (outer - s.web);
  p.torsionConstant = pi * (std::pow(outer, 4) - std::pow(inner, 4)) / 32;
  p.torsionModulus = p.torsionConstant / (outer / 2);
  p.inertiaY = p.inertiaZ = p.torsionConstant / 2;
  p.modulusY = p.modulusZ = p.torsionModulus / 2;
  p.staticY = p.staticZ = (cube(outer) - cube(inner)) / 12;
  p.shearAreaY = s.shearFactorY * 2 * p.inertiaY * s.web / p.staticY;
  p.shearAreaZ = s.shearFactorZ * 2 * p.inertiaY * s.web / p.staticY;
  return p;
}

// A solid trapezoid: a rectangle of the bottom's width with a triangle at either side.
SectionProperties barProperties(const SectionShape& s) {
  const double h = s.height, bottom = s.bottomWidth, top = s.topWidth;
  const double c = (top - bottom) / 2;  // width of a triangle; negative if the bottom is wider
  SectionProperties p;
  p.area = h * (bottom + top) / 2;
  const double z = p.centroidZ = h * (2 * top + bottom) / (3 * (top + bottom));
  p.centroidY = bottom / 2;
  const double half = top / 2 - (h - z) * c / h;  // of the width at the centroid
  p.inertiaY = h * (square(h / 2 - z) * bottom + square(2 * h / 3 - z) * c) +
               (bottom / 12 + c / 18) * cube(h);
  p.inertiaZ = h * (cube(bottom) / 12 + cube(c) / 18 + c * square(c / 3 + bottom / 2));
  p.staticY = bottom * z * z / 2 + (half - bottom / 2) * z * z / 3;
  p.staticZ = (bottom * bottom / 8 + c * (bottom / 4 + c / 6)) * h;

  // Torsion like that of a rectangle.
  const double width = 2 * half * h * h / (h * h + c * c);
  const double shorter = std::min(h, width), longer = std::max(h, width);
  if (longer - shorter <= 1e-6 * longer) {
    p.torsionConstant = 0.141 * std::pow(h, 4);
    p.torsionModulus = 0.208 * cube(h);
  } else {
    const double r = longer / shorter;
    const double k = (0.052 / std::pow(r, 5) + 1 - 0.63 / r) / 3;
    p.torsionConstant = k * longer * cube(shorter);
    p.torsionModulus = k / (1 - 0.63 / (cube(r) + 1)) * longer * square(shorter);
  }
  p.modulusY = p.inertiaY / std::max(z, h - z);
  p.modulusZ = 2 * p.inertiaZ / std::max(top, bottom);
  p.shearAreaY = h * p.inertiaZ * s.shearFactorY / p.staticZ;
  p.shearAreaZ = 2 * p.inertiaY * half * s.shearFactorZ / p.staticY;
  p.shearCentreZ = h / 2 + 0.354 * h * (top - bottom) / (top + bottom) - z;
  return p;
}

// No wall is thicker than the whole section, or turned inside out.
bool arePossible(const SectionShape& s) {
  constexpr double rounding = 1 + 1e-6;
  if (s.kind == SectionKind::Pipe) return s.web > 0 && 2 * s.web <= s.topWidth * rounding;
  if (s.kind == SectionKind::Bar) return s.height > 0 && s.topWidth >= 0 && s.bottomWidth >= 0;
  return std::ranges::all_of(
      s.walls(), [](const SectionWall& wall) { return wall.width() >= 0 && wall.height() >= 0; });
}

// The order of the words in the model, from the second one on.
constexpr double SectionProperties::*recordOrder[] = {
    &SectionProperties::area,         &SectionProperties::torsionConstant,
    &SectionProperties::inertiaY,     &SectionProperties::inertiaZ,
    &SectionProperties::inertiaYZ,    &SectionProperties::torsionModulus,
    &SectionProperties::modulusY,     &SectionProperties::modulusZ,
    &SectionProperties::shearAreaY,   &SectionProperties::shearAreaZ,
    &SectionProperties::shearCentreY, &SectionProperties::shearCentreZ,
    &SectionProperties::staticY,      &SectionProperties::staticZ,
    &SectionProperties::centroidY,    &SectionProperties::centroidZ};

}  // namespace

SectionProperties SectionProperties::fromRecord(std::span<const double, 20> words) {
  SectionProperties properties;
  std::size_t word = 1;
  for (const auto member : recordOrder) properties.*member = words[word++];
  return properties;
}

std::array<double, 20> SectionProperties::record() const {
  std::array<double, 20> words{};
  std::size_t word = 1;
  for (const auto member : recordOrder) words[word++] = this->*member;
  return words;
}

Status SCTPRO(std::string_view type, const SectionDimensions& dimensions,
              SectionProperties& properties) {
  if (type == "GBEAMG" || type == "GRINGT" || type == "GRINGF") return Status::Ok;
  const std::optional<SectionShape> shape = sectionShape(type, dimensions);
  if (!shape) {
    fill("S/R SCTPRO called with illegal section type $$$$$$$$ ", type);
    return Status::Failed;
  }
  const SectionProperties made = shape->kind == SectionKind::Pipe  ? pipeProperties(*shape)
                                 : shape->kind == SectionKind::Bar ? barProperties(*shape)
                                                                   : walledProperties(*shape);
  const auto isNumber = [&](auto member) { return std::isfinite(made.*member); };
  if (!(arePossible(*shape) && made.area > 0 &&
        std::all_of(std::begin(recordOrder), std::end(recordOrder), isNumber)))
    return refuse("The dimensions of a section of type", type, "cannot be");
  properties = made;
  return Status::Ok;
}

}  // namespace korvelt

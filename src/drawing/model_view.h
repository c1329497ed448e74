// Models in space, drawn into a 3-D display: elements, members as solids, lines, polygons, labels.
// Everything has the object number that a pick gives back; 0 for none.
//
//   PVBHID(1);               // hidden display: near faces cover far ones
//   PVDTUB(member, start, end, radius);
//   PVEHID();                // draws them
//   PVD3TX(start, {"M12"});  // labels come last, or faces cover them
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string_view>

#include "base/text_list.h"
#include "graphics/kernel/space.h"

namespace korvelt {

// The status of the drawing routines: 0 done, otherwise nothing was drawn.
enum ModelViewStatus { notDrawn = -1, noLength = -2, noRadius = -3 };

// ---- Elements

enum class ElementShape {
  Point,
  Line2,
  Line3,
  Triangle3,
  Triangle6,
  Quadrilateral4,
  Quadrilateral8,
  Tetrahedron4,
  Tetrahedron10,
  Wedge6,
  Wedge15,
  Hexahedron8,
  Hexahedron20
};

// Draws an element; `nodeObjects` are the object numbers of its nodes, or none.
int PVDELE(int object, std::span<const int> nodeObjects, std::span<const SpacePoint> nodes,
           ElementShape shape);

// Up to two lines of 30 characters that the next PVDELE of this object writes: at its centroid
// (slot 0) or at its node 1 to 30.
void PVSLAB(int object, int slot, TextList lines);

// ---- Members between two points

int PVDTUB(int object, SpacePoint start, SpacePoint end, double radius);
int PVDCNS(int object, SpacePoint start, SpacePoint end, double startRadius, double endRadius);

// A prism whose cross-section is made of plates. `up` is the direction of the section's z axis.
struct SectionPlate {
  double y1, z1, y2, z2, thickness;
};
int PVDPRS(int object, SpacePoint start, SpacePoint end, SpacePoint up,
           std::span<const SectionPlate> plates);

// ---- Primitives

// How a polygon is drawn. Only an outline may have fewer than 3 or more than 10 corners.
enum class PolygonStyle { Filled, FilledAndOutlined, Outlined };
int PVDPOL(int object, std::span<const int> cornerObjects, std::span<const SpacePoint> corners,
           PolygonStyle style);

int PVDLIN(int object, SpacePoint start, SpacePoint end, int lineType = 1);

// Texts below each other, from a point on.
void PVD3TX(SpacePoint at, TextList lines);

// A framed panel of texts; (x, y) is its upper left corner in shares of the display.
void PVDMON(double x, double y, TextList lines);

// ---- Colours of the selected display

enum class ObjectKind {
  Point = 1,
  Line,
  PolygonSurface,
  PolygonEdge,
  ElementCentroid,
  ElementNode,
  ElementEdge,
  Text
};

// A colour by its name; "DEFAULT" for the usual one.
void setPVOCOL(ObjectKind object, std::string_view colour);

// ---- Hidden display and picking. They exclude each other: 1 when the other one is on.

// Collects what is drawn, until PVEHID draws it from back to front, shaded. A larger resolution
// gives members more faces.
[[nodiscard]] int PVBHID(double resolution);
void PVEHID();

// Keeps what is drawn together with its object numbers until the next drawing.
[[nodiscard]] int PVBPCK();
void PVEPCK();

// The object where the user clicked last.
std::optional<int> PVGPID();

}  // namespace korvelt

// From the world to the page. A point is first turned by the current transformation, then goes from
// the world ranges to a rectangle of the page, where output is cut; the projection is parallel,
// along z.
//
// Mind the names: here a "window" is the rectangle on the page, a "viewport" the world ranges that
// fill it. GXW2VP leads from the page to the world, GXVP2W from the world to the page.
#pragma once

#include "graphics/kernel/space.h"

namespace korvelt {

struct Range {
  double low = 0, high = 1;
  double width() const { return high - low; }
  double centre() const { return (low + high) / 2; }
  bool operator==(const Range&) const = default;
};
struct Rectangle {
  Range x, y;
  bool operator==(const Rectangle&) const = default;
};
struct Box {
  Range x, y, z;
  SpacePoint centre() const { return {x.centre(), y.centre(), z.centre()}; }
  bool operator==(const Box&) const = default;
};

void GXSWIN(const Rectangle& onPage);
void GXSVP3(const Box& world);

SpacePoint GXW2VP(SpacePoint onPage);
SpacePoint GXVP2W(SpacePoint inWorld);

// ---- The current transformation

// Whether what follows is applied before the current transformation (to the model, as from the
// start) or after it (to what is seen).
enum class Compose { Model, Screen };
void GXSTRM(Compose mode);

void GXRSTR();                          // none
void GXROTA(double degrees, int axis);  // turns right-handed about axis 1, 2 or 3
const Rotation& GXQTRM();
void GXPTRM(const Rotation& transformation);

// Puts the current transformation aside and takes it back; they may be nested.
void GXPSHT();
void GXPOPT();

// A point transformed, and the point that is transformed into the given one.
SpacePoint GXTR3D(SpacePoint point);
SpacePoint GXITR3(SpacePoint transformed);

}  // namespace korvelt

// Cutting lines and areas at a rectangle of the page.
#pragma once

#include <vector>

#include "graphics/kernel/mapping.h"
#include "platform/picture.h"

namespace korvelt {

inline bool isInside(const Rectangle& r, PagePoint p) {
  return p.x >= r.x.low && p.x <= r.x.high && p.y >= r.y.low && p.y <= r.y.high;
}

// Moves the ends of the line from a to b to where it enters and leaves. False when it lies outside.
bool clipLine(const Rectangle& r, PagePoint& a, PagePoint& b);

// Leaves the part of the polygon that lies inside; `spare` is room to work in.
void clipArea(const Rectangle& r, std::vector<PagePoint>& corners, std::vector<PagePoint>& spare);

}  // namespace korvelt

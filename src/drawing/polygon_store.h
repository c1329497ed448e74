// What hidden display and picking collect, to draw it in the order of its depth.
#pragma once

#include <optional>
#include <span>

#include "drawing/model_view.h"

namespace korvelt {

// How a polygon or a line (two corners) is drawn.
struct ShapeLook {
  std::optional<int> fill, edge;  // colours
  int lineType = 1;
};

// Draws a shape, or collects it.
void putShape(int object, std::span<const SpacePoint> corners, const ShapeLook& look);

bool isHiddenDisplay();

// How fine members and curved faces are made: 0 until hidden display has begun once.
double facetScale();

// Forgets what is collected, and what the user could pick on the screen.
void forgetShapes();

}  // namespace korvelt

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

// Before a drawing for the screen: forgets what an earlier one has collected there. After it, when
// it is shown: the user picks from this one now.
void forgetShapes();
void letPickDrawing();

}  // namespace korvelt

// What elements and members share with the primitives of which they are made.
#pragma once

#include <cmath>
#include <span>

#include "base/text_list.h"
#include "drawing/model_view.h"

namespace korvelt {

// The number of faces into which a shape is cut, within bounds.
inline int facets(double count, int fewest, int most) {
  if (!(count > fewest)) return fewest;
  return count < most ? static_cast<int>(std::lround(count)) : most;
}

// Whether the points certainly lie outside the window, all beyond one of its edges.
bool isOutside(std::span<const SpacePoint> points);

int colourOf(ObjectKind kind);

void writeTexts(SpacePoint at, TextList lines, int colour);

}  // namespace korvelt

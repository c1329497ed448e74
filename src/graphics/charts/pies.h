// Pies: segments from the top on, clockwise, each as large as the share of its value.
#pragma once

#include <span>
#include <string>

#include "graphics/charts/curves.h"
#include "graphics/kernel/output.h"

namespace korvelt {

enum class PieLabelPlace { Outside, Automatic, Inside };
enum class PieNumbers { None, Values, Percent };

struct PieStyle {
  PieLabelPlace place = PieLabelPlace::Automatic;  // inside when it fits
  PieNumbers numbers = PieNumbers::None;
  std::string prefix;    // stands before the number
  bool rotated = false;  // labels run along the radius
};

struct PieSegment {
  double value;
  std::string label;
  int colour;
  BarFill fill;
  double hatchDegrees;
  double hatchDensity;  // 0 to 1
  double pulledOut;     // world units
};

// Draws a pie; outline and texts are in the current colour. -1 when all values are 0.
[[nodiscard]] int drawPie(SpacePoint centre, double radius, std::span<const PieSegment> segments,
                          const PieStyle& style);

}  // namespace korvelt

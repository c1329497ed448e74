// Pies: segments from the top on, clockwise, each as large as the share of its value.
#pragma once

#include <span>
#include <string>

#include "graphics/charts/curves.h"

namespace korvelt {

enum class PieLabelPlace { Outside, Automatic, Inside };

struct PieSegment {
  double value;
  std::string label;  // new lines as GXTEXT has them
  int colour;
  Fill fill;
  double hatchDegrees;
  double pulledOut;  // world units
};

// Draws a pie; texts are in the present colour and size. Labels stand inside where Automatic finds
// room for them, otherwise beside the pie, upright or along the radius.
void drawPie(SpacePoint centre, double radius, std::span<const PieSegment> segments,
             PieLabelPlace place, bool rotated);

// What a label beside a pie takes, with its line, in cells: as wide as the widest needs it.
double pieLabelWidth(std::span<const PieSegment> segments);

}  // namespace korvelt

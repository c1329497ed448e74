// Scales: which values an axis begins and ends at, where its ticks stand, and what they are called.
// Pure functions; values on a logarithmic axis are logarithms to base 10.
#pragma once

#include <string>
#include <vector>

#include "graphics/kernel/mapping.h"

namespace korvelt {

struct AxisScale {
  Range limits;
  double step = 0.1;
  bool logarithmic = false;
};

// Limits at ticks that enclose the range, with at most 10 intervals of 1, 2 or 5 times a power of
// ten; whole decades.
AxisScale linearScale(Range values);
AxisScale logScale(Range logarithms);

// The values of the ticks inside the limits, never more than 100.
std::vector<double> ticks(const AxisScale& scale);

enum class LabelForm { Automatic, Integer, Fixed, Exponent };

// What stands at the ticks: one form for all, in Automatic with the fewest digits that tell them
// apart.
std::vector<std::string> tickLabels(const AxisScale& scale, LabelForm form);

}  // namespace korvelt

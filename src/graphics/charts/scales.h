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

// Limits at ticks that enclose the values, with at most 10 intervals of 1, 2 or 5 times a power of
// ten; or whole decades.
AxisScale linearScale(Range values);
AxisScale logScale(Range logarithms);

// These limits, with ticks a step apart when few steps fill them, else at round values near that.
AxisScale fixedScale(Range limits, double step, bool logarithmic);

// The ticks inside the limits, 100 at most.
std::vector<double> ticks(const AxisScale& scale);

// Further lines between the decades of a logarithmic axis.
std::vector<double> minorTicks(const AxisScale& scale);

enum class LabelForm { Automatic, Integer, Fixed, Exponent };

// The ticks that have a label: in Integer the whole numbers, unless there is hardly any.
std::vector<double> labelledTicks(const AxisScale& scale, LabelForm form);

// What stands at these ticks: one form for all, with the fewest digits that tell them apart. Fixed
// has at least three decimals, Exponent one.
std::vector<std::string> tickLabels(const AxisScale& scale, std::vector<double> ticks,
                                    LabelForm form);

// Every second, fifth or tenth tick, counted from 0.
std::vector<double> everyTick(const AxisScale& scale, const std::vector<double>& ticks, int every);

}  // namespace korvelt

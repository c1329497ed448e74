// The plot area of a chart and its axes. A chart begins here: GCAREA and a scale for both axes,
// then GCAXIS and what is drawn of the axis.
#pragma once

#include <string_view>

#include "graphics/charts/scales.h"

namespace korvelt {

enum class Axis { X, Y, Z };

// Where the plot area lies along an axis, in world units.
void GCAREA(Range extent, Axis axis);

// Scale an axis for its values or their logarithms; with fixed limits these stay as given, and the
// ticks are whole multiples of the step.
void GCSCLN(Range values, Axis axis);
void GCSCLG(Range logarithms, Axis axis);
void GCSCFX(const AxisScale& fixed, Axis axis);

// Where a value lies in the world.
double chartPosition(double value, Axis axis);

// The axis that the following routines draw.
void GCAXIS(Axis axis);

// The line of the axis with ticks and labels.
void GCLINL(LabelForm form);

// Lines across the plot area at the ticks, and between the decades of a logarithmic axis. Style 2
// and -1 make short marks.
void GCLING(int style);

void GCATIT(std::string_view title);

// A rectangle.
void GCFRAM(const Rectangle& frame);

// Page units in a millimetre.
double GCQSCL();

}  // namespace korvelt

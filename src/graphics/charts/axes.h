// The plot area of a chart and its axes. A chart begins here: GCAREA and a scale for both axes,
// then GCAXIS and what is drawn of the axis.
//
// Values are those of the scale: on a logarithmic axis, logarithms to base 10.
#pragma once

#include <string_view>

#include "graphics/charts/scales.h"
#include "platform/picture.h"

namespace korvelt {

enum class Axis { X, Y, Z };

// Where the plot area lies along the X or the Y axis, in world units.
void GCAREA(Range extent, Axis axis);
Rectangle plotArea();

// The scale of an axis: linearScale, logScale or fixedScale.
void GCSCAL(const AxisScale& scale, Axis axis);
const AxisScale& scaleOf(Axis axis);

// Where a value lies in the world.
double chartPosition(double value, Axis axis);

// The axis that the following routines draw.
void GCAXIS(Axis axis);

// The line of the axis with ticks and labels. The labels of the Y axis run along it.
void GCLINL(LabelForm form);

// Lines of this type across the plot area at the ticks, and between the decades of a logarithmic
// axis.
void GCLING(int lineType);

void GCATIT(std::string_view title);

// A rectangle.
void GCFRAM(const Rectangle& frame);

// Page units in a millimetre.
double GCQSCL();

}  // namespace korvelt

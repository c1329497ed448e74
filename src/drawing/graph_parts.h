// The parts of which PVDGRA makes a graph.
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "drawing/graph_data.h"
#include "drawing/state.h"

namespace korvelt {

// The range of the values, without those that are missing. Nothing when all are.
std::optional<Range> rangeOf(std::span<const double> values);

// Tells why the entry at this position of the curve list is left out, and leaves it out from now
// on.
void leaveOut(Graph& graph, std::size_t position, std::string_view why);

// Leaves out the curves whose vectors don't fit together, and those with values that a logarithmic
// axis can't show.
void checkCurves(Graph& graph);

// The scale of an axis: that of the data, or with the limits that were fixed. Nothing, after a
// message, when there is none.
std::optional<AxisScale> graphScale(const Graph& graph, Axis axis);

// Whether the axes, whose scales are set, show any of the curves. A message tells when their fixed
// limits leave all outside.
bool hasCurvesInside(const Graph& graph);

// How the areas of a curve are filled.
Fill fillOf(const CurveEntry& entry);

// The bars of a histogram, one at each X value.
std::vector<Bar> histogramBars(const CurveData& data);

// Draws the box of a surface graph with its axes.
void drawSurfaceBox(const Graph& graph);

// Draws a curve, and its entry in the legend at `legend` when it has one.
void drawCurve(const Graph& graph, std::size_t position, std::optional<SpacePoint> legend);

// Draws the pies of a graph into this part of the page.
void drawPies(Graph& graph, const Rectangle& room);

}  // namespace korvelt

// Curves, bars and legends in the plot area that axes.h has set up. Everything is cut at its edge.
// Values are those of the scales.
#pragma once

#include <cmath>
#include <optional>
#include <span>
#include <string_view>

#include "graphics/drivers/driver.h"
#include "graphics/kernel/space.h"

namespace korvelt {

// Stands for a value that is missing: it breaks a line and has no marker. So does every value that
// is no number.
constexpr double GCQUND() { return 1.0E30; }
inline bool isMissing(double value) { return !(std::abs(value) < GCQUND()); }

// The most bars that a histogram should have to be read well. Any number is drawn.
constexpr int GCQPAR() { return 100; }

void GCPLIN(std::span<const double> x, std::span<const double> y, int lineType);
void GCMRKS(std::span<const double> x, std::span<const double> y, MarkerType marker);

// Areas in the current colour: their outline, with lines that rise at this angle, or full with a
// black outline.
enum class Fill { Hollow, Hatched, Solid };
inline constexpr double usualHatching = 45;
void fillArea(std::span<const SpacePoint> corners, Fill fill, double degrees = usualHatching);

struct Bar {
  double x, width, from, to;  // centre and width along the X axis, the ends along the Y axis
};
void GCBARS(std::span<const Bar> bars, Fill fill);

// A line of a legend: a sample of a line, a marker (nothing: without one) or an area, then a text
// whose lower left corner is 4 cells to the right of the point.
inline constexpr int legendSampleCells = 4;
void GCLEGL(SpacePoint at, int lineType, std::optional<MarkerType> marker, std::string_view text);
void GCLEGB(SpacePoint at, Fill fill, std::string_view text);

}  // namespace korvelt

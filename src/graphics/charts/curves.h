// Curves, bars and legends in the plot area that axes.h has set up. Everything is cut at its edge.
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "graphics/drivers/driver.h"

namespace korvelt {

// Stands for a value that is missing: it breaks a line and has no marker. So does every value that
// is no number.
constexpr double GCQUND() { return 1.0E30; }

// The most bars that a histogram should have to be read well. Any number is drawn.
constexpr int GCQPAR() { return 100; }

void GCPLIN(std::span<const double> x, std::span<const double> y, int lineType);
void GCMRKS(std::span<const double> x, std::span<const double> y, MarkerType marker);

struct Bar {
  double x, width, from, to;  // centre and width along the X axis, the ends along the Y axis
};
enum class BarFill { Hollow, Hatched, Solid };

// Bars in the current colour; the hatching rises at this angle.
void GCBARS(std::span<const Bar> bars, BarFill fill, double degrees = 45);

// A line of a legend at the pen: a sample of a line and a marker (0, nothing: none), or a box; then
// a text.
void GCLEGL(int lineType, std::optional<MarkerType> marker, std::string_view text);
void GCLEGB(BarFill fill, double degrees, std::string_view text);

}  // namespace korvelt

// Values over a plane: interpolated on a regular grid, drawn as a surface in a box or as contours
// in the plot area of axes.h.
#pragma once

#include <span>
#include <vector>

#include "graphics/charts/axes.h"

namespace korvelt {

struct SurfaceGrid {
  Range x, y;
  int columns = 0, rows = 0;   // along x and y
  std::vector<double> values;  // row after row
  double at(int column, int row) const { return values[row * columns + column]; }
};

// From values at every (x, y), row after row; and from scattered points, exact at these.
SurfaceGrid GCSGRD(std::span<const double> x, std::span<const double> y, std::span<const double> z,
                   int columns, int rows);
SurfaceGrid GCSSCT(std::span<const double> x, std::span<const double> y, std::span<const double> z,
                   int columns, int rows);

// Lays the box of the three axes into the plot area, seen from this azimuth and elevation in
// degrees, with sides in these proportions. Until GCSEND, output is in the values of the axes.
void GCSVEW(double azimuth, double elevation, const SpacePoint& sides);
void GCSEND();

void GCSAXS(Axis axis, LabelForm form, std::string_view title);
void GCSGLN();  // grid lines on the walls of the box
void GCSURF(const SurfaceGrid& grid);

struct ContourLevels {
  double lowest = 0, highest = 0.2, step = 1;
};
void GCCONT(const SurfaceGrid& grid, const ContourLevels& levels, int lineType);

}  // namespace korvelt

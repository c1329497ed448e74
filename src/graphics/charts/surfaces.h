// Values over a plane: interpolated on a regular grid, drawn as a surface in a box or as contours
// in the plot area of axes.h. Values are those of the scales.
#pragma once

#include <span>
#include <vector>

#include "graphics/charts/axes.h"
#include "graphics/drivers/driver.h"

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
// degrees. Its height is `height` times its sides.
void GCSVEW(double azimuth, double elevation, double height);

// In the box: an axis with its labels and title, grid lines on the walls, the surface, a marker.
void GCSAXS(Axis axis, LabelForm form, std::string_view title);
void GCSGLN(int lineType);
void GCSURF(const SurfaceGrid& grid);
void GCSMRK(SpacePoint at, MarkerType marker);

struct ContourLevels {
  double lowest = 0, highest = 1, step = 0.2;
};

// Contours with their levels written on them.
void GCCONT(const SurfaceGrid& grid, const ContourLevels& levels, int lineType);

}  // namespace korvelt

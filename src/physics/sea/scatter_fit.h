// Joint distributions of wave height and period, fitted to a scatter diagram.
#pragma once

#include <span>
#include <vector>

#include "base/status.h"
#include "physics/sea/wave_climate.h"

namespace korvelt {

// Means, standard deviations and correlation of Hs and Tz, or those of their logarithms. The
// skewness is that of ln Hs in both.
struct ScatterMoments {
  double meanHs = 0, meanTz = 0;
  double deviationHs = 0, deviationTz = 0;
  double correlation = 0;
  double skewness = 0;

  bool operator==(const ScatterMoments&) const = default;
};

// The grid on which a fitted distribution replaces the cells of a diagram.
struct ScatterGrid {
  std::vector<double> heights, periods;  // ascending
  std::vector<int> cells;  // the cell for each point, which gives it shape and spreading
  ScatterMoments moments;  // of Hs and Tz

  int size() const { return static_cast<int>(cells.size()); }
  // Heights vary fastest.
  int point(int height, int period) const {
    return period * static_cast<int>(heights.size()) + height;
  }
};

// The moments of ln Hs and ln Tz.
ScatterMoments EFSCLM(std::span<const ScatterCell> cells);

// From the moments of the logarithms to those of Hs and Tz, and back. On the way back the
// correlation stays within 0.999.
ScatterMoments momentsFromLogarithms(const ScatterMoments& logMoments);
ScatterMoments momentsOfLogarithms(const ScatterMoments& moments);

// Makes the grid of the distinct heights and periods, with one more at either end. Fails
// when a diagram has no such grid: a calm cell, no spread of heights or periods, too few cells for
// their correlation, or, with a message shown, more than 25 of either.
Status EFSCRD(std::span<const ScatterCell> cells, ScatterGrid& grid);

// The probability of every grid point when ln Hs and ln Tz have these moments: a joint lognormal
// distribution, corrected for the skewness of ln Hs. They add up to what the grid covers of it.
void EFHTF3(const ScatterMoments& logMoments, const ScatterGrid& grid,
            std::vector<double>& probabilities);

}  // namespace korvelt

#include "physics/sea/scatter_fit.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

#include "base/refusal.h"

namespace korvelt {

namespace {

constexpr std::size_t mostValues = 25;

bool matches(double listed, double value) { return 0.99 * listed < value && value < 1.01 * listed; }

// Puts a value into an ascending list unless one within 1 % of it is there. False: the list is
// full.
bool collect(double value, std::vector<double>& list) {
  if (std::any_of(list.begin(), list.end(), [&](double v) { return matches(v, value); }))
    return true;
  if (list.size() == mostValues) return false;
  list.insert(std::upper_bound(list.begin(), list.end(), value), value);
  return true;
}

// Adds a value at either end, where there is room and it stays positive.
void extend(std::vector<double>& list) {
  const std::size_t last = list.size() - 1;
  if (list.size() < mostValues) list.push_back(2 * list[last] - list[last - 1]);
  if (list.size() < mostValues && 2 * list[0] > list[1])
    list.insert(list.begin(), 2 * list[0] - list[1]);
}

// Half the distance between the neighbours of each value, in logarithms; at the ends the distance
// to the only one.
std::vector<double> logWidths(const std::vector<double>& values) {
  const std::size_t last = values.size() - 1;
  std::vector<double> widths;
  for (std::size_t i = 0; i <= last; ++i) {
    const bool end = i == 0 || i == last;
    const double ratio = values[std::min(i + 1, last)] / values[i == 0 ? 0 : i - 1];
    widths.push_back(std::log(ratio) / (end ? 1 : 2));
  }
  return widths;
}

// Fills the gaps (-1) of a row with the last cell before them, those at its beginning with the
// first.
void fillGaps(std::vector<int>& cells, int first, int step, int count) {
  for (int i = 1; i < count; ++i)
    if (int& cell = cells[first + i * step]; cell < 0) cell = cells[first + (i - 1) * step];
  for (int i = count - 2; i >= 0; --i)
    if (int& cell = cells[first + i * step]; cell < 0) cell = cells[first + (i + 1) * step];
}

// Whether the distribution keeps its whole probability on the grid: few cells along a line make a
// ridge that passes between the points.
bool isFineEnough(const ScatterGrid& grid, ScatterMoments logMoments) {
  constexpr double mostLost = 0.2;
  logMoments.correlation = std::clamp(logMoments.correlation, -0.999, 0.999);
  logMoments.skewness = 0;
  std::vector<double> probabilities;
  EFHTF3(logMoments, grid, probabilities);
  const double total = std::accumulate(probabilities.begin(), probabilities.end(), 0.0);
  return std::abs(total - 1) < mostLost;
}

}  // namespace

ScatterMoments EFSCLM(std::span<const ScatterCell> cells) {
  double total = 0;
  ScatterMoments m;
  for (const ScatterCell& cell : cells) {
    total += cell.probability;
    m.meanHs += cell.probability * std::log(cell.hs);
    m.meanTz += cell.probability * std::log(cell.tz);
  }
  m.meanHs /= total;
  m.meanTz /= total;
  double squareHs = 0, squareTz = 0, product = 0, cube = 0;
  for (const ScatterCell& cell : cells) {
    const double h = std::log(cell.hs) - m.meanHs, t = std::log(cell.tz) - m.meanTz;
    squareHs += cell.probability * h * h;
    squareTz += cell.probability * t * t;
    product += cell.probability * h * t;
    cube += cell.probability * h * h * h;
  }
  m.deviationHs = std::sqrt(squareHs / total);
  m.deviationTz = std::sqrt(squareTz / total);
  m.correlation = product / total / (m.deviationHs * m.deviationTz);
  m.skewness = cube / total / std::pow(m.deviationHs, 3);
  return m;
}

ScatterMoments momentsFromLogarithms(const ScatterMoments& log) {
  ScatterMoments m = log;
  m.meanHs = std::exp(log.meanHs + log.deviationHs * log.deviationHs / 2);
  m.meanTz = std::exp(log.meanTz + log.deviationTz * log.deviationTz / 2);
  const double relativeHs = std::sqrt(std::expm1(log.deviationHs * log.deviationHs));
  const double relativeTz = std::sqrt(std::expm1(log.deviationTz * log.deviationTz));
  m.deviationHs = m.meanHs * relativeHs;
  m.deviationTz = m.meanTz * relativeTz;
  m.correlation =
      std::expm1(log.correlation * log.deviationHs * log.deviationTz) / (relativeHs * relativeTz);
  return m;
}

ScatterMoments momentsOfLogarithms(const ScatterMoments& m) {
  ScatterMoments log = m;
  const double relativeHs = m.deviationHs / m.meanHs, relativeTz = m.deviationTz / m.meanTz;
  log.deviationHs = std::sqrt(std::log1p(relativeHs * relativeHs));
  log.deviationTz = std::sqrt(std::log1p(relativeTz * relativeTz));
  log.meanHs = std::log(m.meanHs) - log.deviationHs * log.deviationHs / 2;
  log.meanTz = std::log(m.meanTz) - log.deviationTz * log.deviationTz / 2;
  const double covariance = std::max(m.correlation * relativeHs * relativeTz, -1.0);
  log.correlation =
      std::clamp(std::log1p(covariance) / (log.deviationHs * log.deviationTz), -0.999, 0.999);
  return log;
}

Status EFSCRD(std::span<const ScatterCell> cells, ScatterGrid& grid) {
  ScatterGrid made;
  for (const ScatterCell& cell : cells) {
    if (!(cell.hs > 0 && cell.tz > 0))
      return refuseAt(Level::StrongWarning,
                      "A sea without waves has no place in a fitted distribution.");
    if (!collect(cell.hs, made.heights))
      return refuseAt(Level::StrongWarning, "Number of different wave hight values exceeds limit.");
    if (!collect(cell.tz, made.periods))
      return refuseAt(Level::StrongWarning,
                      "Number of different wave lenght values exceeds limit.");
  }
  constexpr std::string_view tooFew = "The sea states are too few, or lie too close to a line.";
  if (made.heights.size() < 2 || made.periods.size() < 2)
    return refuseAt(Level::StrongWarning, tooFew);
  extend(made.heights);
  extend(made.periods);

  const int heights = static_cast<int>(made.heights.size());
  const int periods = static_cast<int>(made.periods.size());
  for (const double tz : made.periods) {
    for (const double hs : made.heights) {
      const auto cell = std::find_if(cells.begin(), cells.end(), [&](const ScatterCell& c) {
        return matches(c.hs, hs) && matches(c.tz, tz);
      });
      made.cells.push_back(cell == cells.end() ? -1 : static_cast<int>(cell - cells.begin()));
    }
  }
  for (int t = 0; t < periods; ++t) fillGaps(made.cells, made.point(0, t), 1, heights);
  for (int h = 0; h < heights; ++h) fillGaps(made.cells, h, heights, periods);
  const ScatterMoments log = EFSCLM(cells);
  if (!(log.deviationHs > 0 && log.deviationTz > 0) || !isFineEnough(made, log))
    return refuseAt(Level::StrongWarning, tooFew);
  made.moments = momentsFromLogarithms(log);
  grid = std::move(made);
  return Status::Ok;
}

void EFHTF3(const ScatterMoments& log, const ScatterGrid& grid,
            std::vector<double>& probabilities) {
  const std::vector<double> heightWidths = logWidths(grid.heights);
  const std::vector<double> periodWidths = logWidths(grid.periods);
  const double rest = 1 - log.correlation * log.correlation;
  const double density =
      1 / (2 * std::numbers::pi * log.deviationHs * log.deviationTz * std::sqrt(rest));
  probabilities.resize(grid.cells.size());
  for (std::size_t t = 0; t < grid.periods.size(); ++t) {
    const double zt = (std::log(grid.periods[t]) - log.meanTz) / log.deviationTz;
    for (std::size_t h = 0; h < grid.heights.size(); ++h) {
      const double zh = (std::log(grid.heights[h]) - log.meanHs) / log.deviationHs;
      const double exponent = (zh * zh + zt * zt - 2 * log.correlation * zh * zt) / (2 * rest);
      const double skew = 1 + log.skewness / 6 * zh * (zh * zh - 3);  // after Gram and Charlier
      probabilities[t * grid.heights.size() + h] =
          density * std::exp(-exponent) * heightWidths[h] * periodWidths[t] * std::max(skew, 0.0);
    }
  }
}

}  // namespace korvelt

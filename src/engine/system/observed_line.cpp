#include "engine/system/observed_line.h"

#include <algorithm>
#include <cmath>

#include "distributions/standard_normal.h"
#include "engine/system/limit_surface.h"

namespace korvelt {
namespace {

// The integral of a density between two points, given its logarithms there. Between them these bend
// like that of the normal density.
double integralBetween(double a, double b, double width) {
  constexpr double alike = 1e-4;
  const double mean =
      std::abs(b - a) < alike ? std::exp((a + b) / 2) : (std::exp(b) - std::exp(a)) / (b - a);
  return width * (1 + width * width / 12) * mean;
}

}  // namespace

std::vector<double> evenSteps(double from, double to, double step) {
  std::vector<double> all;
  for (int i = 0; from + i * step < to + 0.5 * step; ++i) all.push_back(from + i * step);
  return all;
}

double LogLikelihood::at(double place) const {
  const std::size_t next = std::ranges::lower_bound(places, place) - places.begin();
  if (next == 0 || next == places.size()) return next == 0 ? before : behind;
  const double from = places[next - 1], part = (place - from) / (places[next] - from);
  return std::lerp(logs[next - 1], logs[next], part);
}

ObservedLine::ObservedLine(const std::vector<const LogLikelihood*>& observations)
    : places(evenSteps(-LimitSurface::farthest, LimitSurface::farthest, 0.25)) {
  for (const LogLikelihood* each : observations)
    places.insert(places.end(), each->places.begin(), each->places.end());
  std::ranges::sort(places);
  logs.reserve(places.size());
  for (const double place : places) logs.push_back(logNormalDensity(place));
  for (const LogLikelihood* each : observations)
    for (std::size_t i = 0; i < logs.size(); ++i) logs[i] += each->at(places[i]);
}

void ObservedLine::integrate() {
  behind.assign(logs.size(), 0);
  for (std::size_t i = logs.size() - 1; i > 0; --i)
    behind[i - 1] = behind[i] + integralBetween(logs[i - 1], logs[i], places[i] - places[i - 1]);
}

double ObservedLine::integralBehind(double place) const {
  const std::size_t next = std::ranges::upper_bound(places, place) - places.begin();
  if (next == places.size()) return 0;
  if (next == 0) return behind[0];
  const double last = places[next - 1], width = places[next] - last;
  const double there = std::lerp(logs[next - 1], logs[next], (place - last) / width);
  return behind[next] + integralBetween(there, logs[next], places[next] - place);
}

std::size_t ObservedLine::likeliest() const {
  return std::ranges::max_element(logs) - logs.begin();
}

}  // namespace korvelt

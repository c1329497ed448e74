#include "app/common/time_points.h"

#include <cstdlib>

namespace korvelt {

std::vector<double> timePoints(double start, double end, int count, Probability probability) {
  const int steps = std::abs(count);
  if (steps == 0 || !(steps == 1 ? end >= start : end > start)) return {};
  std::vector<double> times;
  const auto add = [&](double time) {
    times.push_back(time);
    if (probability == Probability::Annual) times.push_back(time + 1);
  };
  // From the start to the end, of which the last is exact.
  const auto time = [&](int step) {
    const double part = static_cast<double>(step) / steps;
    return step == steps ? end : start + (end - start) * part * part;
  };
  for (int i = 1; i <= steps; ++i) add(time(count > 0 ? i : steps + 1 - i));
  return times;
}

}  // namespace korvelt

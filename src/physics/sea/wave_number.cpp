#include "physics/sea/wave_number.h"

#include <cmath>

namespace korvelt {

double EFWNUM(double omega, double gravity, double depth) {
  if (!(omega > 0 && gravity > 0)) return 0;
  const double deep = omega * omega / gravity;
  constexpr double deepWater = 20;  // from here on tanh is 1
  if (depth <= 0 || depth * deep >= deepWater) return deep;
  // Newton's method on deep / k = tanh(k depth). The left side is steeper than any line, so the
  // steps come from below and never overshoot to 0.
  constexpr int mostSteps = 200;
  constexpr double tolerance = 1e-12;
  double k = deep;
  for (int step = 0; step < mostSteps; ++step) {
    const double t = std::tanh(k * depth), ratio = deep / k;
    const double change = (ratio - t) / ((1 - t * t) * depth + ratio * ratio / deep);
    k += change;
    if (std::abs(change) <= tolerance * k) break;
  }
  return k;
}

}  // namespace korvelt

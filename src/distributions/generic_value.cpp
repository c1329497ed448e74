#include <algorithm>
#include <cmath>

#include "distributions/families.h"
#include "distributions/numbers.h"
#include "distributions/tables.h"
#include "numerics/constants.h"
#include "numerics/root_search.h"

namespace korvelt {

namespace {

// The next point to try in a direction, 1 or -1: through 0, then ten times as far each time.
double farther(double x, double direction) {
  if (x == 0) return direction;
  return x * direction < 0 ? 0 : 10 * x;
}

}  // namespace

ValuePlace GENVTZ(const Distribution& distribution, double z, double& x) {
  int sequence = 0;
  if (DISIQC(distribution.family(), sequence) != Status::Ok) return ValuePlace::None;
  // The first of these parameters that the family has.
  const auto firstOf = [&](std::initializer_list<int> parameters, double otherwise) {
    for (const int parameter : parameters) {
      const int position = DISPPO(sequence, parameter);
      if (position > 0) return distribution.parameters()[position - 1];
    }
    return otherwise;
  };

  const bool isLower = z <= 0;
  const double wanted = DISLNP(-std::abs(z));
  const double end = firstOf({parameter::upperBound}, infinity);
  // Grows with x and is 0 at the value; the smaller tail has the digits.
  const auto excess = [&](double at) {
    DensityResult result;
    const DensityMode mode = isLower ? DensityMode::Lower : DensityMode::Upper;
    if (at >= end)
      result.probability = isLower ? 1 : 0;
    else if (DISDDI(distribution, mode, at, result, Report::Off) != Status::Ok)
      result.probability = 0;
    const double logTail = std::log(std::max(result.probability, guard::tiny));
    return isLower ? logTail - wanted : wanted - logTail;
  };

  double below = firstOf({parameter::lowerBound, parameter::mean, parameter::median}, 0);
  double above = firstOf({parameter::upperBound, parameter::mean, parameter::median}, 0);
  while (excess(below) > 0) {
    below = farther(below, -1);
    if (below < -guard::huge) return ValuePlace::None;
  }
  while (excess(above) < 0) {
    above = farther(above, 1);
    if (above > guard::huge) return ValuePlace::None;
  }
  x = BRZERO(below, above, excess, 0);
  return ValuePlace::Inside;
}

}  // namespace korvelt

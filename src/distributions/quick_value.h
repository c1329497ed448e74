// DISVTZ for loops that ask one distribution for millions of values.
#pragma once

#include <cmath>

#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/families.h"

namespace korvelt {

// Where the value that DISVTZ gives lies.
[[nodiscard]] ValuePlace placeOfValue(const Distribution& distribution, double z, double& x,
                                      Report report);

// The same for what is usual done at the place of the call.
[[nodiscard]] inline ValuePlace quickValue(const Distribution& distribution, double z, double& x,
                                           Report report) {
  if (distribution.family() != 0 && !isExtreme(distribution.extreme()) && !std::isnan(z)) {
    const ValueRoutine* routine = distribution.routines().vtz;
    double value = 0;
    if (routine && routine(distribution.parameters(), z, value) == ValuePlace::Inside &&
        std::isfinite(value)) {
      x = value;
      return ValuePlace::Inside;
    }
  }
  return placeOfValue(distribution, z, x, report);
}

}  // namespace korvelt

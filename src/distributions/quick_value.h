// DISVTZ for loops that ask one distribution for millions of values.
#pragma once

#include <cmath>

#include "distributions/distribution.h"
#include "distributions/extremes.h"
#include "distributions/families.h"

namespace korvelt {

// The value that DISVTZ gives, with its status. What is usual is done here, at the place of the
// call; DISVTZ itself does the rest.
inline int quickValue(const Distribution& distribution, double z, double& x, Report report) {
  if (distribution.family() != 0 && !isExtreme(distribution.extreme()) && !std::isnan(z)) {
    const ValueRoutine* routine = distribution.routines().vtz;
    double value = 0;
    if (routine && routine(distribution.parameters(), z, value) == 0 && std::isfinite(value)) {
      x = value;
      return 0;
    }
  }
  return DISVTZ(distribution, z, x, report);
}

}  // namespace korvelt

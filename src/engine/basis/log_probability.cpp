#include "engine/basis/log_probability.h"

#include <cmath>

#include "numerics/log_tails.h"

namespace korvelt {

double YLNPHA(double x) {
  const double a = std::abs(x);
  const double t = 1 / (1 + 0.2316419 * a);
  const double polynomial =
      t *
      (0.31938153 + t * (-0.356563782 + t * (1.781477937 + t * (-1.821255978 + t * 1.330274429))));
  const double lowerTail = logNormalDensity(a) + std::log(polynomial);
  return x <= 0 ? lowerTail : logComplement(lowerTail);
}

}  // namespace korvelt

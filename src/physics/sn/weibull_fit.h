// An uncertain Weibull distribution of stress ranges from reliability indices at three levels.
#pragma once

#include <array>

#include "base/status.h"

namespace korvelt {

// One probability level: the reliability indices found at two stress ranges.
struct FractileLevel {
  double probability = 0;  // that a stress range is smaller; between 0 and 1
  std::array<double, 2> range{}, index{};
};

struct UncertainWeibull {
  double meanLnA = 0, meanInverseB = 0;
  double deviationLnA = 0, deviationInverseB = 0;
  double correlation = 0;
};

// P(range > s) = exp(-(s / A)^B) with uncertain ln A and 1/B. Fails, with message lines,
// when two levels or the indices of one level are equal.
Status STRF3P(const std::array<FractileLevel, 3>& levels, UncertainWeibull& fit);

}  // namespace korvelt

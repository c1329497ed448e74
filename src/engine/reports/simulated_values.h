// What reports derive from the values of a simulated distribution.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/results/result_parts.h"

namespace korvelt {

struct SampleMoments {
  std::optional<double> mean, deviation, skewness, kurtosis;
};

// Of so many values with these sums of their powers. Each moment needs one value more than the one
// before it; skewness and kurtosis need a deviation above 0.
SampleMoments RPMOMS(int count, const std::array<double, 4>& sums);

// The moments of the first samples, in so many steps up to all of them.
struct MomentsSoFar : SampleMoments {
  int samples = 0;
};
std::vector<MomentsSoFar> RPDSIT(const StoredPart& part, int steps, int samples);

// The value at a probability, between the sorted ones. None beyond the smallest and the largest.
std::optional<double> RPSFRC(const std::vector<double>& sorted, double probability);

// The table of values at given probabilities. 0, or printFailed after a message.
[[nodiscard]] int RPEMPD(const StoredPart& part);

}  // namespace korvelt

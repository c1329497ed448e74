// The times for which an analysis computes the probability of failure.
#pragma once

#include <vector>

namespace korvelt {

enum class Probability { UntilThen, Annual };

// Times in years from `start` to `end`, closer to each other at the start, where the probability
// changes fastest. `count` < 0 gives |count| times from the end backwards; one time is the end.
// Annual probabilities need pairs: each time is followed by the one a year later. Empty when there
// are no such times.
std::vector<double> timePoints(double start, double end, int count,
                               Probability probability = Probability::UntilThen);

}  // namespace korvelt

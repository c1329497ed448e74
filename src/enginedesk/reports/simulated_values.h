// What reports derive from the values of a simulated distribution.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "base/status.h"
#include "engine/results/result_parts.h"

namespace korvelt {

struct SampleMoments {
  std::optional<double> mean, deviation, skewness, kurtosis;
};

// Of so many values with these sums of their powers. Each moment needs one value more than the one
// before it; skewness and kurtosis need a deviation above 0.
SampleMoments RPMOMS(int count, const std::array<double, 4>& sums);

// The stored values of one coordinate of the simulated object, from 1.
std::vector<double> valuesOf(const StoredPart& part, const ResultItem<double>& item,
                             int coordinate);

// How many samples the row of so many steps covers, up to all of them in the last one. There are no
// more rows than samples.
int samplesUntil(int step, int steps, int samples);

// The moments of the first samples, in so many steps up to all of them.
struct MomentsSoFar : SampleMoments {
  int samples = 0;
};
std::vector<MomentsSoFar> RPDSIT(const StoredPart& part, int coordinate, int steps);

// Where a probability lies among so many sorted values, the k-th of which has k / (count + 1).
double rankAt(double probability, std::size_t count);

// The value at a probability, between the sorted ones. None beyond the smallest and the largest.
std::optional<double> RPSFRC(const std::vector<double>& sorted, double probability);

// The table of values at the usual probabilities; `name` is that of the coordinate, or blank for an
// object with only one.
Status RPEMPD(const StoredPart& part, int coordinate, const std::string& name);

}  // namespace korvelt

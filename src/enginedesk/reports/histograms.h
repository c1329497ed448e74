// Values as curves of a display: histograms whose columns have the area 1 together, and empirical
// distributions.
#pragma once

#include <span>
#include <vector>

#include "drawing/shown_graph.h"

namespace korvelt {

enum class DistributionForm { Density = 1, Distribution, Complement };

// The most that a histogram of simulated values has.
inline constexpr int mostColumns = 100;

// Of simulated values in ascending order. Many are thinned to the points that a curve needs.
ShownCurve RPSSPD(DistributionForm form, std::span<const double> sorted);

// Of observations in ascending order, with the frequency of each: the weight of a value is spread
// half-way to its neighbours, so that few observations give a smooth histogram. Fails when there
// are none, or all are equal.
Status RPOBHG(std::span<const double> values, std::span<const double> frequencies,
              ShownCurve& histogram);

}  // namespace korvelt

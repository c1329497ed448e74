// Parameters that give a distribution the moments of a sample: the whole of a fit by moments, and
// where the other fits start.
#pragma once

#include <span>

#include "engine/fitting/sample.h"

namespace korvelt {

// Whether the family can be fitted by moments.
bool hasMomentFit(int family);

// Fills in all values of the input sequence but its bounds, which come in with `values`. A value
// that the moments do not allow is not a number, or outside the domain of its parameter.
void putMomentValues(int family, int sequence, const WeightedMoments& moments,
                     std::span<double> values);

}  // namespace korvelt

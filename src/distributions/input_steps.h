// Steps for differences by the input values of a distribution.
#pragma once

#include <vector>

#include "distributions/distribution.h"

namespace korvelt {

// For each input value a change that moves the variable by about a hundred thousandth of its
// standard deviation; never 0.
std::vector<double> inputSteps(const Distribution& distribution);

}  // namespace korvelt

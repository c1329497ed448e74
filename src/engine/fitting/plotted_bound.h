// The Exponential and the one-sided Normal family have their highest density at the lower bound, so
// the likelihood always puts the bound on the smallest observation. Here it is put where that
// observation has the probability which is its share of all observations.
#pragma once

#include <vector>

#include "engine/fitting/parameter_search.h"

namespace korvelt {

// Whether the lower bound of this problem is found this way.
bool hasPlottedBound(const FitProblem& problem);

// False, after a message: there is no such bound.
[[nodiscard]] bool fitPlottedBound(const FitProblem& problem, std::vector<double>& values);

}  // namespace korvelt

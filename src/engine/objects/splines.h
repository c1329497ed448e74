// Distributions through given points: what the engineer chooses, and what the distribution library
// makes of it.
#pragma once

#include <vector>

#include "engine/objects/variables.h"

namespace korvelt {

VariableDefinition splineDefinition(const SplineDistribution& spline);
SplineDistribution splineOf(int variable);

// What the library takes behind the two bounds: the number of points, their values, probabilities
// and weights, and the options. Without a weight for each point all weigh the same.
std::vector<double> splineSpecification(const std::vector<double>& fractiles,
                                        const std::vector<double>& probabilities,
                                        const std::vector<double>& weights,
                                        const std::vector<double>& options);
std::vector<double> splineSpecification(int variable);

// The most points that there is room for beside this many options.
constexpr int mostSplinePoints(int options) { return (997 - options) / 3; }

}  // namespace korvelt

// The integral over the crack size: what the crack needs to grow from its initial to its final
// size. It is negative when the crack starts beyond the end.
//
// Where there is no integral, both functions leave in the message buffer why.
#pragma once

#include "base/status.h"
#include "physics/crack/crack_growth.h"

namespace korvelt {

Status integrateOneSize(const CrackPath& path, CrackIntegral& integral);

// Depth and half length at once. `lowestIntensity` is not sought.
Status integrateTwoSizes(const CrackPath& path, OdeSolver& solver, CrackIntegral& integral);

// The logarithm of the share of the damage that the stress ranges above the threshold do, where the
// crack has this K for a stress range of 1. 0 without a threshold.
double logShareAboveThreshold(const CrackPath& path, double intensity);

}  // namespace korvelt

// What correlated variables have in common. Welds of one structure share its loads and its SN
// curves, so that a few common factors stand behind all correlations. Given these the variables are
// independent, and their multinormal probability is an integral over the factors alone.
#pragma once

#include <optional>
#include <vector>

#include "numerics/matrix.h"

namespace korvelt {

// Variable i is the sum of shares(i, f) times factor f, and own[i] times a deviate of its own; the
// factors and the deviates are independent standard normal variables.
struct CommonFactors {
  Matrix shares;
  std::vector<double> own;
};

// Nothing: there are no such factors, or more than three, or more than one for eight variables.
std::optional<CommonFactors> findCommonFactors(const Matrix& correlations);

}  // namespace korvelt

// What correlated variables have in common. Welds of one structure share its loads and its SN
// curves, so that a few common factors stand behind all correlations; welds of one leg, or the
// failure of a weld and an inspection of it, may share one more. Given these factors the variables
// are independent, and their multinormal probability is an integral over the factors alone.
#pragma once

#include <optional>
#include <vector>

#include "numerics/matrix.h"

namespace korvelt {

// Variable i is the sum of shares(i, f) times factor f, and own[i] times a deviate of its own; the
// factors and the deviates are independent standard normal variables. The members of a group have
// one more factor, which nobody else has.
struct CommonFactors {
  struct Group {
    std::vector<int> members;  // in rising order
    std::vector<double> shares;
  };
  Matrix shares;
  std::vector<Group> groups;
  std::vector<double> own;
};

// Nothing: the correlations are no such ones. There are up to three common factors, or one and
// groups, and many more variables than factors.
std::optional<CommonFactors> findCommonFactors(const Matrix& correlations);

}  // namespace korvelt

#pragma once

#include "engine/system/plane_probability.h"

namespace korvelt {

// How ln of the multinormal probability changes with the bounds and the correlations.
class MultinormalSlopes {
 public:
  // Nothing: no point meets all constraints.
  static std::optional<MultinormalSlopes> at(const PlaneVariables& variables);

  // The derivative of ln P along a direction in which bounds and correlations change together.
  double along(const Matrix& correlations, Numbers bounds) const;

 private:
  explicit MultinormalSlopes(const PlaneVariables& variables) : at_(variables) {}

  PlaneVariables at_;
  // Of the inequalities, given the equalities; 0 for those that don't count.
  std::vector<double> byBounds_;
  Matrix byCorrelations_;  // below the diagonal
};

}  // namespace korvelt

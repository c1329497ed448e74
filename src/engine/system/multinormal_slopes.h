#pragma once

#include "engine/system/normal_sample.h"
#include "engine/system/plane_probability.h"

namespace korvelt {

// How ln of the multinormal probability changes with the bounds and the correlations. Where a few
// common factors stand behind these, one integral gives all slopes. Elsewhere each slope costs an
// integral of its own, and those by correlations are found when one changes; among more than thirty
// inequalities a sample tells these. The person can stop all this: slopes are wrong once XSSTOP
// tells so.
class MultinormalSlopes {
 public:
  // Nothing: no point meets all constraints.
  static std::optional<MultinormalSlopes> at(const PlaneVariables& variables);

  // The derivative of ln P along a direction in which bounds and correlations change together.
  double along(const Matrix& correlations, Numbers bounds);
  // Whether a sample has told some of them, which leaves errors of some per cent.
  bool areEstimates() const { return sample_.has_value(); }

 private:
  MultinormalSlopes(const PlaneVariables& variables, ConditionedVariables given);
  bool findAtOnce();
  bool findOneByOne();
  double byCorrelation(int a, int b);
  double alongPlain(const Matrix& correlations, Numbers bounds);

  PlaneVariables at_;
  ConditionedVariables given_;  // the inequalities, given the equalities
  double log_ = 0;              // of their probability
  std::vector<char> repeats_;   // an inequality before it
  std::optional<NormalSample> sample_;
  // Of the original variables; 0 for those that don't count.
  std::vector<double> byBounds_;
  Matrix byCorrelations_;  // below the diagonal; not a number where none was asked for
};

}  // namespace korvelt

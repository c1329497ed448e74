// What groups of events have in common, as one standard normal variable: the loads on a weld whose
// cracks were repaired. What was seen in one group tells of its value, and so of the other groups.
//
// Each group knows a part of the factor, by the place in its own variables; a normal variable with
// the deviation `rest` is left to those of the others.
#pragma once

#include <vector>

#include "numerics/monotone_curve.h"

namespace korvelt {

class SharedFactor {
 public:
  SharedFactor();

  // Of how likely a group's observations are, what belongs to one place.
  struct Part {
    double place, probability;
  };
  void learn(const std::vector<Part>& parts, double rest);

  // ln of how likely all was that has been learnt, by the place in another group.
  MonotoneCurve logLikelihood(double rest) const;

 private:
  std::vector<double> likelihoods_;  // by the value of the factor
};

}  // namespace korvelt

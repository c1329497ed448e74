// The least value of a smooth function of a few variables, found from its values alone.
#pragma once

#include <span>
#include <vector>

#include "base/function_ref.h"
#include "numerics/constants.h"

namespace korvelt {

// Scaled by the caller so that a change of 1 matters and one of 1e-3 is small.
struct SearchVariable {
  double start = 0;
  double lower = -infinity, upper = infinity;
};

struct FoundMinimum {
  std::vector<double> point;
  double value = infinity;  // infinite: the function has no value at the start
  bool converged = false;
};

// Newton's method with differenced derivatives, damped so that every step goes down. Where the
// function has no value it gives infinity, and the search stays away from there. A variable at a
// limit stays there as long as the function falls towards it.
FoundMinimum findMinimum(std::span<const SearchVariable> variables,
                         FunctionRef<double(std::span<const double>)> function);

}  // namespace korvelt

#pragma once

#include <span>

#include "base/function_ref.h"
#include "engine/functions/definition.h"

namespace korvelt {

// How an argument of a function enters its approximation.
struct ApproximatedArgument {
  enum class Method {
    OneSided,  // a linear term from a difference to one side
    Central,   // from a difference to both sides
    Square,    // and a quadratic term
    Group      // and products with the others of its group
  };
  double point = 0;
  int variable = -1;  // the argument of the polynomial, from 0, that is its distance from there;
                      // -1: it stays there
  Method method = Method::OneSided;
  int group = 0;
  double increment = 0;  // not 0
};

// The polynomial of so many variables that has the differences of the function around the point.
Status surfaceTerms(std::span<const ApproximatedArgument> arguments, int variables,
                    FunctionRef<Status(Numbers x, double& f)> function, SurfaceTerms& terms);

}  // namespace korvelt

// The coefficients of a family of multistep formulas, for the stepper alone.
#pragma once

#include <array>

namespace korvelt {

struct OdeFormulas {
  // Both by order (from 1). The corrector adds coefficients[q][j] * correction to history column j.
  std::array<std::array<double, 13>, 13> coefficients;
  // |correction| / errorTest is the local error of the orders q - 1, q and q + 1.
  std::array<std::array<double, 3>, 13> errorTest;
};

}  // namespace korvelt

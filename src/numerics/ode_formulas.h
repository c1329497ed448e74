// The coefficients of a family of multistep formulas, for the stepper alone.
#pragma once

#include <array>

#include "numerics/ode_stepper.h"

namespace korvelt {

struct OdeFormulas {
  // Both by order (from 1). The corrector adds coefficients[q][j] * correction to history column j.
  std::array<std::array<double, adamsOrders + 1>, adamsOrders + 1> coefficients;
  // |correction| / errorTest is the local error of the orders q - 1, q and q + 1.
  std::array<std::array<double, 3>, adamsOrders + 1> errorTest;
};

}  // namespace korvelt

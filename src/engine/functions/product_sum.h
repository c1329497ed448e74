// Functions that are sums of products of at most three values: linear and quadratic surfaces.
#pragma once

#include <array>
#include <vector>

#include "engine/functions/function.h"

namespace korvelt {

// Places of the factors among the arguments and, behind them, the constants; counted from 0, -1
// where there are fewer factors.
using ProductFactors = std::array<int, 3>;

std::unique_ptr<Function> productSum(std::vector<ProductFactors> products,
                                     std::vector<double> constants = {});

}  // namespace korvelt

// Gauss quadrature: the integral of w(x) f(x) is the sum of weight * f(node), exactly when f is a
// polynomial of degree 2n - 1 (one less for each fixed node).
//
//   std::array<double, 10> nodes, weights;
//   const Status status = GAUSRL(WeightFunction::Legendre, nodes, weights);
#pragma once

#include <span>

#include "base/status.h"

namespace korvelt {

enum class WeightFunction {
  Legendre,         // 1 on (-1, 1)
  ChebyshevFirst,   // 1 / sqrt(1 - x^2) on (-1, 1)
  ChebyshevSecond,  // sqrt(1 - x^2) on (-1, 1)
  Hermite,          // exp(-x^2) everywhere
  Jacobi,           // (1 - x)^alpha (1 + x)^beta on (-1, 1)
  Laguerre,         // x^alpha exp(-x) above 0
};

struct GaussOptions {
  double alpha = 0;  // both above -1
  double beta = 0;
  std::span<const double> fixedNodes = {};  // none, one or two: usually ends of the interval
};

// Nodes in ascending order with their weights, as many as the two vectors have room for. Not all
// options have a rule.
Status GAUSRL(WeightFunction function, std::span<double> nodes, std::span<double> weights,
              const GaussOptions& options = {});

}  // namespace korvelt

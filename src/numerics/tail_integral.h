// The probability beyond a point for distributions with large shape parameters, whose series and
// continued fractions would need thousands of terms.
#pragma once

#include <array>
#include <cmath>

namespace korvelt {

// Positive half of the Gauss-Legendre rule with 30 points.
struct TailRulePoint {
  double node;
  double weight;
};
extern const std::array<TailRulePoint, 15> tailRule;

// ln of the integral of exp(h(s)) over s from 0 to `end`, for a concave h that starts like
// -slope s - curvature s^2 / 2 and falls at least that fast, or nearly so. It ends where h is below
// -45: what lies behind changes no digit.
template <typename Function>
double logTailIntegral(double slope, double curvature, double end, Function h) {
  const double length = 90 / (slope + std::sqrt(slope * slope + 90 * curvature));
  const double half = 0.5 * (length < end ? length : end);
  double sum = 0;
  for (const auto& [node, weight] : tailRule)
    sum += weight * (std::exp(h(half * (1 - node))) + std::exp(h(half * (1 + node))));
  return std::log(half * sum);
}

}  // namespace korvelt

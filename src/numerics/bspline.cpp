#include "numerics/bspline.h"

#include <algorithm>
#include <array>
#include <cassert>

namespace korvelt {
namespace {

constexpr int highestOrder = 10;

// The place of the last knot at or before x that has another one behind it; -1 outside of the
// bounds.
int intervalOf(int order, std::span<const double> knots, double x) {
  if (!(x >= knots.front() && x <= knots.back())) return -1;
  const auto first = knots.begin() + order, last = knots.end() - order;
  return static_cast<int>(std::upper_bound(first, last, x) - knots.begin()) - 1;
}

// De Boor's algorithm: repeated means of neighbouring coefficients.
template <typename Coefficient>
double evaluate(int order, std::span<const double> knots, double x, Coefficient coefficient) {
  assert(order >= 1 && order <= highestOrder);
  const int interval = intervalOf(order, knots, x);
  if (interval < 0) return 0;
  const int first = interval - order + 1;
  std::array<double, highestOrder> means;
  for (int i = 0; i < order; ++i) means[i] = coefficient(first + i);
  for (int round = 1; round < order; ++round) {
    for (int i = order - 1; i >= round; --i) {
      const double low = knots[first + i];
      const double high = knots[interval + 1 + i - round];
      means[i] = (means[i - 1] * (high - x) + means[i] * (x - low)) / (high - low);
    }
  }
  return means[order - 1];
}

}  // namespace

double SPLVAL(int order, std::span<const double> knots, std::span<const double> coefficients,
              double x) {
  return evaluate(order, knots, x, [&](int i) { return coefficients[i]; });
}

double splineComplement(int order, std::span<const double> knots,
                        std::span<const double> coefficients, double x) {
  return evaluate(order, knots, x, [&](int i) { return 1 - coefficients[i]; });
}

int basisFunctions(int order, std::span<const double> knots, double x, std::span<double> values) {
  assert(static_cast<int>(values.size()) == order);
  const int interval = intervalOf(order, knots, x);
  if (interval < 0) return -1;
  // The recurrence of Cox and de Boor, from order 1 up.
  values[0] = 1;
  for (int k = 1; k < order; ++k) {
    double fromLeft = 0;
    for (int i = 0; i < k; ++i) {
      const double low = knots[interval + 1 + i - k];
      const double high = knots[interval + 1 + i];
      const double share = values[i] / (high - low);
      values[i] = fromLeft + (high - x) * share;
      fromLeft = (x - low) * share;
    }
    values[k] = fromLeft;
  }
  return interval - order + 1;
}

BSpline derivative(const BSpline& spline) {
  const auto& [order, knots, coefficients] = spline;
  BSpline result{order - 1, {knots.begin() + 1, knots.end() - 1}, {}};
  for (std::size_t i = 1; i < coefficients.size(); ++i) {
    const double width = knots[i + static_cast<std::size_t>(order) - 1] - knots[i];
    result.coefficients.push_back((order - 1) * (coefficients[i] - coefficients[i - 1]) / width);
  }
  return result;
}

}  // namespace korvelt

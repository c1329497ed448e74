#include "numerics/monotone_curve.h"

#include <algorithm>
#include <cassert>
#include <cmath>

namespace korvelt {
namespace {

// At one of a few points, of the polynomial through all of them.
double slopeOfPolynomial(const double* x, const double* y, int count, int at) {
  const auto weight = [&](int i) {  // barycentric
    double product = 1;
    for (int k = 0; k < count; ++k)
      if (k != i) product *= x[i] - x[k];
    return 1 / product;
  };
  const double own = weight(at);
  double slope = 0;
  for (int i = 0; i < count; ++i)
    if (i != at) slope += weight(i) / own * (y[i] - y[at]) / (x[at] - x[i]);
  return slope;
}

}  // namespace

// The slope at a point is that of the polynomial through it and two neighbours on each side, but at
// most three times as steep as the lines to the next ones.
MonotoneCurve::MonotoneCurve(std::vector<double> x, std::vector<double> y)
    : x_(std::move(x)), y_(std::move(y)), slopes_(x_.size()) {
  assert(!x_.empty() && x_.size() == y_.size());
  const int count = static_cast<int>(x_.size());
  const auto line = [&](int i) { return (y_[i + 1] - y_[i]) / (x_[i + 1] - x_[i]); };
  for (int i = 0; i < count && count > 1; ++i) {
    const int first = std::max(i - 2, 0), last = std::min(i + 2, count - 1);
    const double slope = slopeOfPolynomial(&x_[first], &y_[first], last - first + 1, i - first);
    const double before = line(std::max(i - 1, 0)), after = line(std::min(i, count - 2));
    const double steepest =
        before * after > 0 ? 3 * std::min(std::abs(before), std::abs(after)) : 0;
    slopes_[i] = std::clamp(slope, before > 0 ? 0 : -steepest, before > 0 ? steepest : 0);
  }
}

double MonotoneCurve::operator()(double x) const {
  if (x <= x_.front()) return y_.front() + slopes_.front() * (x - x_.front());
  if (x >= x_.back()) return y_.back() + slopes_.back() * (x - x_.back());
  const std::size_t right = std::ranges::upper_bound(x_, x) - x_.begin(), left = right - 1;
  const double width = x_[right] - x_[left], t = (x - x_[left]) / width;
  const double rise = y_[right] - y_[left];
  const double bendLeft = slopes_[left] * width - rise, bendRight = slopes_[right] * width - rise;
  return y_[left] + t * (rise + (1 - t) * ((1 - t) * bendLeft - t * bendRight));
}

}  // namespace korvelt

#include "numerics/minimum_search.h"

#include <cmath>
#include <limits>

namespace korvelt {
namespace {

constexpr double goldenSection = 0.3819660112501051;  // (3 - sqrt(5)) / 2

}  // namespace

// Brent's method: golden sections, and steps to the minimum of a parabola as long as they do
// better.
MinimumSearch::MinimumSearch(double a, double b, double valueAtA)
    : a_(a), b_(b), ceiling_(valueAtA) {
  u_ = x_ = v_ = w_ = a + goldenSection * (b - a);
  if (ceiling_ < infinity) {
    w_ = a;
    fw_ = valueAtA;
  }
}

bool MinimumSearch::take(double value, double tolerance) {
  if (isFirst_) {
    fx_ = fv_ = value;
    if (w_ == x_) fw_ = value;
    isFirst_ = false;
  } else {
    sort(value);
  }
  const double middle = 0.5 * (a_ + b_);
  const double least =
      std::sqrt(std::numeric_limits<double>::epsilon()) * std::abs(x_) + tolerance / 3;
  if (!(std::abs(x_ - middle) > 2 * least - 0.5 * (b_ - a_))) return false;

  if (!tryParabola(least, middle)) {
    stepBefore_ = x_ < middle && fx_ < ceiling_ ? b_ - x_ : a_ - x_;
    step_ = goldenSection * stepBefore_;
  }
  u_ = x_ + (std::abs(step_) >= least ? step_ : std::copysign(least, step_));
  return true;
}

// Puts the value at u into its place and narrows the interval.
void MinimumSearch::sort(double value) {
  if (ceiling_ < infinity && value >= ceiling_) {  // too far: the minimum is nearer to a
    b_ = x_ = u_;
    fx_ = value;
  } else if (value <= fx_) {
    (u_ >= x_ ? a_ : b_) = x_;
    v_ = w_;
    fv_ = fw_;
    w_ = x_;
    fw_ = fx_;
    x_ = u_;
    fx_ = value;
  } else {
    (u_ < x_ ? a_ : b_) = u_;
    if (value <= fw_ || w_ == x_) {
      v_ = w_;
      fv_ = fw_;
      w_ = u_;
      fw_ = value;
    } else if (value <= fv_ || v_ == x_ || v_ == w_) {
      v_ = u_;
      fv_ = value;
    }
  }
}

// The step to the minimum of the parabola through x, w and v; false when it cannot be trusted.
bool MinimumSearch::tryParabola(double least, double middle) {
  if (!(std::abs(stepBefore_) > least) || !(fx_ < ceiling_)) return false;
  const double r = (x_ - w_) * (fx_ - fv_);
  double q = (x_ - v_) * (fx_ - fw_);
  double p = (x_ - v_) * q - (x_ - w_) * r;
  q = 2 * (q - r);
  if (q > 0) p = -p;
  q = std::abs(q);
  const double limit = std::abs(0.5 * q * stepBefore_);
  stepBefore_ = step_;
  if (!(std::abs(p) < limit && p > q * (a_ - x_) && p < q * (b_ - x_))) return false;
  step_ = p / q;
  const double u = x_ + step_;
  if (u - a_ < 2 * least || b_ - u < 2 * least) step_ = std::copysign(least, middle - x_);
  return true;
}

double YFMINR(double a, double b, FunctionRef<double(double)> f, double tolerance) {
  MinimumSearch search(a, b);
  while (search.take(f(search.point()), tolerance)) {
  }
  return search.best();
}

double FMINRC(double a, double valueAtA, double b, FunctionRef<double(double)> f, double tolerance,
              int maxCalls) {
  MinimumSearch search(a, b, valueAtA);
  for (int calls = 1; search.take(f(search.point()), tolerance) && calls < maxCalls; ++calls) {
  }
  return search.best();
}

}  // namespace korvelt

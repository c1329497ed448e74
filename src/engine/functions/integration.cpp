#include "engine/functions/integration.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace korvelt {
namespace {

constexpr int mostHalvings = 12;
// Fewer points may all miss a peak, or lie alike on a wave: that they agree says nothing.
constexpr int fewestHalvings = 5;

// What a rule makes of the values so far.
struct Estimate {
  double value = 0;
  double change = 1;  // relative, since the halving before
};

double relativeChange(double now, double before) {
  return now == 0 ? 1 : std::abs(now - before) / std::abs(now);
}

// The rules get the trapezoidal sum with the whole interval as step, then, for each halving, the
// midpoint sum of the step before it: its mean with the old trapezoidal sum is the new one.

class Trapezoidal {
 public:
  explicit Trapezoidal(double sum) : sum_(sum) {}
  Estimate halve(double midpoints) {
    const double before = sum_;
    sum_ = 0.5 * (sum_ + midpoints);
    return {sum_, relativeChange(sum_, before)};
  }
  double sum() const { return sum_; }

 private:
  double sum_;
};

class Simpson {
 public:
  explicit Simpson(double sum) : trapezoidal_(sum) {}
  Estimate halve(double midpoints) {
    const double old = trapezoidal_.sum(), before = value_;
    value_ = (4 * trapezoidal_.halve(midpoints).value - old) / 3;
    return {value_, ++halvings_ == 1 ? 1 : relativeChange(value_, before)};
  }

 private:
  Trapezoidal trapezoidal_;
  double value_ = 0;
  int halvings_ = 0;
};

// Both sums are extrapolated to a step of 0, to all orders that the halvings allow. The order at
// which they agree best gives the result.
class Romberg {
 public:
  explicit Romberg(double sum) { trapezoidal_[0] = sum; }

  Estimate halve(double midpoints) {
    const int last = halvings_++;
    double factor = 1;
    for (int i = 0; i < last; ++i) {
      factor *= 4;
      const double before = midpoints_[i];
      midpoints_[i] = midpoints;
      midpoints += (midpoints - before) / (factor - 1);
    }
    midpoints_[last] = midpoints;

    const double before = trapezoidal_[last];
    Estimate best;
    int bestOrder = 0;
    for (int i = 0; i <= last; ++i) {
      const double difference = trapezoidal_[i] - midpoints_[i];
      trapezoidal_[i] = 0.5 * (trapezoidal_[i] + midpoints_[i]);
      if (trapezoidal_[i] == 0) continue;
      const double change = std::abs(0.5 * difference / trapezoidal_[i]);
      if (change > best.change) continue;
      best.change = change;
      bestOrder = i;
    }
    trapezoidal_[last + 1] = trapezoidal_[last] + (trapezoidal_[last] - before) / (4 * factor - 1);
    best.value = trapezoidal_[bestOrder < last ? bestOrder : last + 1];
    return best;
  }

 private:
  std::array<double, mostHalvings + 1> trapezoidal_{}, midpoints_{};  // by order
  int halvings_ = 0;
};

template <class Rule>
Status integrateBy(double a, double b, double tolerance, Integrand f, double& integral) {
  double largest = 0;
  const auto add = [&](double t, double& sum) {
    double value = 0;
    const Status status = f(t, value);
    largest = std::max(largest, std::abs(value));
    sum += value;
    return status;
  };
  double ends = 0;
  if (const Status status = add(a, ends); status != Status::Ok) return status;
  if (const Status status = add(b, ends); status != Status::Ok) return status;
  Rule rule(0.5 * (b - a) * ends);

  Estimate estimate;
  int points = 1;
  for (int halving = 1; halving <= mostHalvings; ++halving, points *= 2) {
    const double step = (b - a) / points;
    double sum = 0;
    for (int i = 0; i < points; ++i)
      if (const Status status = add(a + (i + 0.5) * step, sum); status != Status::Ok) return status;
    estimate = rule.halve(step * sum);
    const bool last = halving == mostHalvings;
    if (halving >= fewestHalvings && estimate.change <= tolerance && !last) break;
    if (last && !std::is_same_v<Rule, Trapezoidal> &&
        std::abs(estimate.value) > 1e-11 * std::abs(b - a) * largest)
      return Status::Failed;
  }
  integral = estimate.value;
  return Status::Ok;
}

}  // namespace

Status integrate(IntegralRule::Method method, double a, double b, double tolerance, Integrand f,
                 double& integral) {
  if (a == b) {
    integral = 0;
    return Status::Ok;
  }
  switch (method) {
    case IntegralRule::Method::Simpson:
      return integrateBy<Simpson>(a, b, tolerance, f, integral);
    case IntegralRule::Method::Trapezoidal:
      return integrateBy<Trapezoidal>(a, b, tolerance, f, integral);
    default:
      return integrateBy<Romberg>(a, b, tolerance, f, integral);
  }
}

}  // namespace korvelt

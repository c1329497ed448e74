#include "engine/optim/line_search.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace korvelt {
namespace {

// The factor of a step after a trial where the functions have no value.
constexpr double whereUndefined = 0.2;

}  // namespace

void ShorteningSearch::start(double merit, double slope, double firstStep, double longest) {
  start_ = merit;
  slope_ = slope;
  step_ = std::min(firstStep, longest);
  promised_ = slope * step_;
  trials_ = 1;
}

LineSearch::Verdict ShorteningSearch::judge(double merit) {
  constexpr double enough = 1e-4, shortest = 0.1;
  if (isExhausted()) return Verdict::GivenUp;
  const double change = merit - start_;
  // Near the solution the function changes by less than its rounding errors or than what inexact
  // gradients promise, which must not end a search that is about to converge.
  const double rounding = 10 * std::numeric_limits<double>::epsilon() * std::abs(start_);
  const double error = -promised_ < negligible_ ? std::max(rounding, negligible_) : rounding;
  if (change <= enough * promised_ + error) return Verdict::Accepted;
  ++trials_;
  if (isExhausted()) return Verdict::GivenUp;
  // To the minimum of the parabola through both values with this slope.
  const double factor = std::isfinite(change)
                            ? std::max(shortest, 0.5 * promised_ / (promised_ - change))
                            : whereUndefined;
  step_ *= factor;
  promised_ = slope_ * step_;
  return Verdict::Again;
}

void ExpandingSearch::start(double merit, double, double firstStep, double longest) {
  longest_ = longest;
  phase_ = Phase::First;
  isLast_ = false;
  before_ = {0, merit};
  trials_ = 1;
  goTo(firstStep);
}

LineSearch::Verdict ExpandingSearch::judge(double merit) {
  if (isExhausted()) return Verdict::GivenUp;
  ++trials_;
  if (!std::isfinite(merit)) {
    goTo(whereUndefined * step_);
    return Verdict::Again;
  }
  switch (phase_) {
    case Phase::First:
      best_ = {step_, merit};
      tolerance_ = step_ / 10;
      next_ = 2 * step_;
      return merit < before_.merit ? expand() : minimiseUpTo(step_);
    case Phase::Expanding:
      if (isLast_) return Verdict::Accepted;
      if (merit >= best_.merit) return minimiseUpTo(next_);
      before_ = best_;
      best_ = {next_, merit};
      next_ *= 2;
      return expand();
    case Phase::Minimising:
      return minimise(merit);
  }
  return Verdict::GivenUp;
}

void ExpandingSearch::goTo(double step) { step_ = std::min(step, longest_); }

LineSearch::Verdict ExpandingSearch::expand() {
  phase_ = Phase::Expanding;
  isLast_ = next_ >= maxStep_;
  goTo(isLast_ ? maxStep_ : next_);
  return Verdict::Again;
}

// The minimum lies between the trial before the best one and `end`.
LineSearch::Verdict ExpandingSearch::minimiseUpTo(double end) {
  phase_ = Phase::Minimising;
  minimum_ = MinimumSearch(before_.step, end, before_.merit);
  goTo(minimum_.point());
  return Verdict::Again;
}

LineSearch::Verdict ExpandingSearch::minimise(double merit) {
  tolerance_ = std::min(tolerance_, step_ / 10);
  if (!minimum_.take(merit, tolerance_)) return Verdict::Accepted;
  goTo(minimum_.point());
  return Verdict::Again;
}

}  // namespace korvelt

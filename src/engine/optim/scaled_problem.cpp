#include "engine/optim/scaled_problem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "numerics/vectors.h"

namespace korvelt {

void ScaledProblem::start(const BoundedProblem& problem) {
  const int n = static_cast<int>(problem.start.size());
  f = 0;
  df.assign(n, 0.0);
  g.assign(problem.constraints, 0.0);
  dg.reset(n, problem.constraints);
  lower = problem.lower;
  upper = problem.upper;
  equalities = problem.equalities;
  objectiveFactor_ = 1;
  factors_.assign(problem.constraints, 1.0);
  units_.assign(problem.constraints, 1.0);
  hasGradient_.assign(problem.constraints, 0);
}

void ScaledProblem::chooseFactors(const Iterate& first, bool scaleObjective) {
  if (scaleObjective && first.f != 0) objectiveFactor_ = 1 / std::sqrt(std::abs(first.f));
  for (int j = 0; j < constraints(); ++j) {
    const double slope = DNRM2(first.dg.column(j));
    if (!(slope > 0) || !std::isfinite(1 / slope)) continue;
    factors_[j] = 1 / slope;
    units_[j] = std::max(1.0, slope);
  }
}

bool ScaledProblem::takeValues(const Iterate& at) {
  std::fill(hasGradient_.begin(), hasGradient_.end(), 0);
  f = objectiveFactor_ * at.f;
  bool finite = std::isfinite(f);
  for (int j : at.wantedValues) {
    g[j] = factors_[j] * at.g[j];
    finite = finite && std::isfinite(g[j]);
  }
  return finite;
}

bool ScaledProblem::takeGradients(const Iterate& at) {
  const auto take = [](double factor, std::span<const double> from, std::span<double> to) {
    bool finite = true;
    for (std::size_t i = 0; i < to.size(); ++i) {
      to[i] = factor * from[i];
      finite = finite && std::isfinite(to[i]);
    }
    return finite;
  };
  bool finite = take(objectiveFactor_, at.df, df);
  for (int j : at.wantedGradients) {
    finite = take(factors_[j], at.dg.column(j), dg.column(j)) && finite;
    hasGradient_[j] = 1;
  }
  return finite;
}

double ScaledProblem::renewFactor(int constraint) {
  constexpr double shortest = 0.1;
  const std::span<double> gradient = dg.column(constraint);
  const double length = DNRM2(gradient), change = 1 / length;
  if (!(length < shortest) || !std::isfinite(change * factors_[constraint])) return 1;
  double across = 0;
  for (int i = 0; i < variables(); ++i) across = std::hypot(across, upper[i] - lower[i]);
  if (std::abs(change * g[constraint]) > across) return 1;
  g[constraint] *= change;
  DSCAL(change, gradient);
  factors_[constraint] *= change;
  units_[constraint] = std::max(1.0, 1 / factors_[constraint]);
  return change;
}

void ScaledProblem::findActive(std::span<const double> multipliers, double accuracy,
                               std::vector<int>& active) const {
  active.clear();
  for (int j = 0; j < constraints(); ++j)
    if (isEquality(j) || multipliers[j] != 0 || g[j] <= accuracy) active.push_back(j);
  if (active.empty() && !g.empty())
    active.push_back(static_cast<int>(std::min_element(g.begin(), g.end()) - g.begin()));
}

void ScaledProblem::findOutdated(std::span<const double> multipliers,
                                 std::vector<int>& outdated) const {
  outdated.clear();
  for (int j = 0; j < constraints(); ++j)
    if (multipliers[j] != 0 && hasGradient_[j] == 0) outdated.push_back(j);
}

double ScaledProblem::violation(std::span<const double> x) const {
  const double rounding = 10 * std::numeric_limits<double>::epsilon() * DNRM2(x);
  double sum = 0;
  for (int j = 0; j < constraints(); ++j) {
    const double missed = isEquality(j) ? std::abs(g[j]) : -g[j];
    if (missed > rounding) sum += missed * units_[j];
  }
  return sum;
}

double ScaledProblem::outerMultiplier(int place, double multiplier) const {
  const double factor = place < constraints() ? factors_[place] : 1;
  return multiplier * factor / objectiveFactor_;
}

}  // namespace korvelt

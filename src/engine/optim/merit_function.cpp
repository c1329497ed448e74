#include "engine/optim/merit_function.h"

#include <algorithm>
#include <cmath>

#include "numerics/vectors.h"

namespace korvelt {
namespace {

// Calls use(place, distance, isEquality) for every constraint and every bound.
template <typename Use>
void forEachDistance(const MeritPoint& at, Use use) {
  const ScaledProblem& problem = at.problem;
  const int m = problem.constraints(), n = problem.variables();
  for (int j = 0; j < m; ++j) use(j, problem.g[j], problem.isEquality(j));
  for (int i = 0; i < n; ++i) use(m + i, at.x[i] - problem.lower[i], false);
  for (int i = 0; i < n; ++i) use(m + n + i, problem.upper[i] - at.x[i], false);
}

bool counts(const MeritPoint& at, int place, double distance, bool isEquality) {
  return isEquality || distance <= at.multipliers[place] / at.penalties[place];
}

}  // namespace

double augmentedLagrangian(const MeritPoint& at, IdleTerms idle) {
  double value = at.problem.f;
  forEachDistance(at, [&](int k, double distance, bool isEquality) {
    const double v = at.multipliers[k], r = at.penalties[k];
    value += counts(at, k, distance, isEquality) ? (0.5 * r * distance - v) * distance
                                                 : static_cast<int>(idle) * 0.5 * v * v / r;
  });
  return value;
}

void augmentedLagrangianSlopes(const MeritPoint& at, IdleTerms idle, std::span<double> slopes) {
  const int m = at.problem.constraints(), n = at.problem.variables();
  const std::span<double> byX = slopes.first(n), byMultiplier = slopes.subspan(n);
  std::copy(at.problem.df.begin(), at.problem.df.end(), byX.begin());
  forEachDistance(at, [&](int k, double distance, bool isEquality) {
    const double v = at.multipliers[k], r = at.penalties[k];
    if (!counts(at, k, distance, isEquality)) {
      byMultiplier[k] = static_cast<int>(idle) * v / r;
      return;
    }
    byMultiplier[k] = -distance;
    const double force = r * distance - v;
    if (k < m)
      DAXPY(force, at.problem.dg.column(k), byX);
    else if (k < m + n)
      byX[k - m] += force;
    else
      byX[k - m - n] -= force;
  });
}

double exactPenalty(const MeritPoint& at) {
  const ScaledProblem& problem = at.problem;
  double value = problem.f;
  for (int j = 0; j < problem.constraints(); ++j)
    if (problem.isEquality(j) || problem.g[j] < 0)
      value += at.penalties[j] * std::abs(problem.g[j]);
  return value;
}

void exactPenaltySlopes(const MeritPoint& at, std::span<double> slopes) {
  const ScaledProblem& problem = at.problem;
  const std::span<double> byX = slopes.first(problem.variables());
  std::fill(slopes.begin(), slopes.end(), 0.0);
  std::copy(problem.df.begin(), problem.df.end(), byX.begin());
  for (int j = 0; j < problem.constraints(); ++j) {
    const double g = problem.g[j];
    if (g <= 0 || problem.isEquality(j))
      DAXPY(g > 0 ? at.penalties[j] : -at.penalties[j], problem.dg.column(j), byX);
  }
}

}  // namespace korvelt

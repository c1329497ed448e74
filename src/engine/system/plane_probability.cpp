#include "engine/system/plane_probability.h"

#include <algorithm>
#include <cmath>

#include "numerics/vectors.h"

namespace korvelt {
namespace {

using Planes = std::vector<const ConstraintPlane*>;

std::optional<double> logProbability(const Planes& planes, int equalities, PlaneBetas betas) {
  const PlaneVariables variables = planeVariables(planes, equalities, betas);
  auto log = YNORE(equalities, variables.correlations, variables.bounds);
  if (!log) return {};
  // From the density of the distance to that of the measured value.
  for (int i = 0; i < equalities; ++i) {
    const ConstraintPlane& plane = *planes[i];
    *log += std::log(std::abs(plane.equalityScale)) - std::log(plane.gradient);
  }
  return log;
}

// The same event, linearised in both cut sets.
bool isTheSame(const ConstraintPlane& a, const ConstraintPlane& b) {
  const double correlation = DDOT(a.normal, b.normal);
  return std::abs(correlation) >= 0.9999 &&
         std::abs(a.beta - std::copysign(b.beta, b.beta * correlation)) <= 1e-4;
}

}  // namespace

PlaneVariables planeVariables(std::span<const ConstraintPlane* const> planes, int equalities,
                              PlaneBetas betas) {
  const int n = static_cast<int>(planes.size());
  PlaneVariables variables{equalities, Matrix::identity(n), {}};
  for (int i = 0; i < n; ++i) {
    const ConstraintPlane& plane = *planes[i];
    variables.bounds.push_back(betas == PlaneBetas::Used ? -plane.beta : -plane.betaForm);
    for (int j = 0; j < i; ++j) {
      variables.correlations(i, j) = variables.correlations(j, i) =
          std::clamp(DDOT(plane.normal, planes[j]->normal), -1.0, 1.0);
    }
  }
  return variables;
}

std::vector<ConstraintPlane> planesSeenByDensity(const CutSetLinearisation& cutSet) {
  std::vector<ConstraintPlane> planes = cutSet.planes;
  if (cutSet.densitySlopes.empty()) return planes;
  for (ConstraintPlane& plane : planes) {
    const double moved = DDOT(plane.normal, cutSet.densitySlopes);
    plane.beta += moved;
    plane.betaForm += moved;
  }
  return planes;
}

std::optional<double> YMNORE(const CutSetLinearisation& cutSet, PlaneBetas betas) {
  const std::vector<ConstraintPlane> seen = planesSeenByDensity(cutSet);
  Planes planes;
  for (const ConstraintPlane& plane : seen) planes.push_back(&plane);
  auto log = logProbability(planes, cutSet.equalities, betas);
  const std::vector<double>& slopes = cutSet.densitySlopes;
  if (log && !slopes.empty()) *log += 0.5 * DDOT(slopes, slopes) - DDOT(slopes, cutSet.points[0].v);
  return log;
}

std::optional<double> commonProbability(const CutSetLinearisation& a,
                                        const CutSetLinearisation& b) {
  Planes equalities, inequalities;
  const auto add = [&](const CutSetLinearisation& cutSet) {
    for (std::size_t i = 0; i < cutSet.planes.size(); ++i) {
      const ConstraintPlane& plane = cutSet.planes[i];
      const bool isEquality = i < static_cast<std::size_t>(cutSet.equalities);
      const auto same = [&](const ConstraintPlane* other) { return isTheSame(*other, plane); };
      if (isEquality && std::ranges::any_of(equalities, same)) continue;
      (isEquality ? equalities : inequalities).push_back(&plane);
    }
  };
  add(a);
  add(b);
  const int count = static_cast<int>(equalities.size());
  equalities.insert(equalities.end(), inequalities.begin(), inequalities.end());
  return logProbability(equalities, count, PlaneBetas::Used);
}

}  // namespace korvelt

#include "engine/form/design_point.h"

#include <cmath>

#include "engine/form/differenced_states.h"
#include "engine/form/search_problem.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

Status search(SearchProblem& problem, DesignPoint& point) {
  switch (problem.options.method) {
    case SearchMethod::Sqpal:
      return searchBySqpal(problem, point);
    case SearchMethod::Rfcir:
      return searchByRfcir(problem, point);
    case SearchMethod::ResponseSurface:
      return searchBySurface(problem, point);
    default:
      return searchBySqp(problem, point);
  }
}

// A search can come to rest at a bound, short of the limit state, or where that has only flattened
// out. So the point must lie close to the plane of every constraint that holds it.
bool isReached(const DesignPoint& point, int equalities) {
  const double farthest = 0.1 * std::max(1.0, 0.1 * point.beta);
  for (const int j : point.active) {
    const double missed = j < equalities ? std::abs(point.g[j]) : -point.g[j];
    if (missed > farthest * DNRM2(point.dg.column(j))) return false;
  }
  return true;
}

}  // namespace

double planeDistance(const DesignPoint& point, int j) {
  const std::span<const double> slope = point.dg.column(j);
  return point.omission * (point.g[j] - DDOT(slope, point.v)) / DNRM2(slope);
}

Status findDesignPoint(LimitStates& states, const SearchStart& start, const SearchOptions& options,
                       const SearchRules& rules, RunHistory& history, DesignPoint& point) {
  DifferencedStates differenced(states, options.gradient, options.differences.normal);
  const bool isAnalytical = options.gradient == GradientMethod::Analytical;
  SearchProblem problem(isAnalytical ? states : differenced, start, options, rules, history);

  DesignPoint found;
  if (const Status status = search(problem, found); status != Status::Ok) return status;
  if (!problem.wasLastAt(found.v)) {
    Matrix none;
    const Status status = problem.evaluate(found.v, Request::Values, found.g, none);
    if (status != Status::Ok) return status;
  }
  if (!isReached(found, states.equalities())) {
    problem.tell(" The search for a design point ended off the limit state:",
                 " it cannot be reached within the bounds, or lies too far away.");
    return Status::Failed;
  }
  point = std::move(found);
  return Status::Ok;
}

}  // namespace korvelt

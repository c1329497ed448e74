#include "engine/optim/sqp.h"

#include <algorithm>
#include <cmath>

#include "base/number_fields.h"
#include "engine/form/search_problem.h"

namespace korvelt {
namespace {

SqpReportLevel reportLevel(PrintLevel level) {
  if (level == PrintLevel::None) return SqpReportLevel::None;
  return level == PrintLevel::Low ? SqpReportLevel::Table : SqpReportLevel::Details;
}

void tellFailure(const SearchProblem& problem, OptimiserEnd end) {
  const std::string error = " Error in SQP-optimizer: ";
  const SearchOptions::Sqp& options = problem.options.sqp;
  switch (end) {
    case OptimiserEnd::IterationLimit:
      return problem.tell(error + "Maximum number of iterations: " +
                          integerField(options.maxIterations, 4) + " is expired");
    case OptimiserEnd::NoDescent:
      return problem.tell(error + "Uphill search direction", problem.notReached());
    case OptimiserEnd::Underflow:
      return problem.tell(error + "Underflow when determining", " new Hessian of the Lagrangian");
    case OptimiserEnd::LineSearchLimit:
      return problem.tell(
          error + "Maximum number of function evaluations: " + integerField(options.maxTrials, 4),
          " during line search");
    default:
      return problem.tell(error + "No optimal solution found", problem.notReached());
  }
}

}  // namespace

// A solution that lies off its constraints is no solution. The search then begins once more, a
// little beside its start.
Status searchBySqp(SearchProblem& problem, DesignPoint& point) {
  const SearchOptions::Sqp& options = problem.options.sqp;
  const double largestMiss = std::pow(options.accuracy, 0.25);
  Sqp search({.accuracy = options.accuracy,
              .maxIterations = options.maxIterations,
              .maxTrials = options.maxTrials,
              .report = reportLevel(problem.options.printLevel),
              .preciseBounds = problem.rules.preciseBounds},
             &problem.history);

  BoundedProblem bounded = problem.bounded();
  for (int run = 1; run <= 2; ++run) {
    search.start(bounded);
    BestIterate best;
    const Status status = minimise(search, [&](Request request, Iterate& at) {
      if (request == Request::Iteration) best.consider(search, problem.attainable());
      return problem.answer(request, at);
    });
    if (status != Status::Ok) return status;

    const OptimiserSummary& summary = search.summary();
    if (summary.end != OptimiserEnd::Converged) {
      if (problem.isSolved(best)) {
        problem.take(best.iterate, best.multipliers, point);
        point.active = best.activeConstraints;
        return Status::Ok;
      }
      tellFailure(problem, summary.end);
      return Status::Failed;
    }
    point.active.clear();
    bool isExact = true;
    const auto holds = [&](int j) { return summary.multipliers[j] != 0; };
    const bool isHeld = std::ranges::any_of(summary.activeConstraints, holds);  // off the origin
    for (const int j : summary.activeConstraints) {
      if (isHeld && j >= bounded.equalities && !holds(j)) continue;
      point.active.push_back(j);
      isExact = isExact && std::abs(search.iterate().g[j]) <= largestMiss;
    }
    if (isExact) {
      problem.take(search.iterate(), summary.multipliers, point);
      return Status::Ok;
    }
    for (double& x : bounded.start) x += 0.1 / std::sqrt(static_cast<double>(bounded.start.size()));
  }
  problem.tell(" Error in SQP-optimizer. Invalid optimal solution found. Set startpoint.");
  return Status::Failed;
}

}  // namespace korvelt

#include "engine/optim/optimiser.h"

#include <algorithm>
#include <cassert>
#include <numeric>
#include <tuple>

namespace korvelt {

void Optimiser::startIterate(const BoundedProblem& problem) {
  const std::size_t n = problem.start.size();
  const int m = problem.constraints;
  assert(problem.lower.size() == n && problem.upper.size() == n && problem.equalities <= m);
  iterate_.x = problem.start;
  for (std::size_t i = 0; i < n; ++i)
    iterate_.x[i] = std::min(std::max(iterate_.x[i], problem.lower[i]), problem.upper[i]);
  iterate_.f = 0;
  iterate_.df.assign(n, 0.0);
  iterate_.g.assign(m, 0.0);
  iterate_.dg.reset(static_cast<int>(n), m);
  iterate_.wantedValues.resize(m);
  std::iota(iterate_.wantedValues.begin(), iterate_.wantedValues.end(), 0);
  iterate_.wantedGradients = iterate_.wantedValues;

  summary_.end = OptimiserEnd::Running;
  summary_.iterations = summary_.valueCalls = summary_.gradientCalls = 0;
  summary_.kuhnTucker = summary_.violation = 0;
  summary_.multipliers.assign(m + 2 * n, 0.0);
  summary_.activeConstraints = iterate_.wantedValues;
}

void Optimiser::countCalls(Request request) {
  if (request == Request::Values || request == Request::Both) ++summary_.valueCalls;
  if (request == Request::Gradients || request == Request::Both) ++summary_.gradientCalls;
}

Status minimise(Optimiser& optimiser, FunctionRef<Status(Request, Iterate&)> answer) {
  Status status = Status::Ok;
  for (;;) {
    const Request request = optimiser.next(status);
    if (request == Request::Done) return Status::Ok;
    status = answer(request, optimiser.iterate());
    if (status == Status::Error || status == Status::Interrupted) return status;
  }
}

void BestIterate::consider(const Optimiser& optimiser, double worst) {
  const OptimiserSummary& now = optimiser.summary();
  if (!(now.kuhnTucker <= worst)) return;
  const double f = optimiser.iterate().f;
  if (exists &&
      std::tie(kuhnTucker, violation, iterate.f) <= std::tie(now.kuhnTucker, now.violation, f))
    return;
  exists = true;
  iterate = optimiser.iterate();
  kuhnTucker = now.kuhnTucker;
  violation = now.violation;
  multipliers = now.multipliers;
  activeConstraints = now.activeConstraints;
}

}  // namespace korvelt

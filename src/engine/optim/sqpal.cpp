#include "engine/optim/sqpal.h"

#include <algorithm>

#include "numerics/constants.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

std::unique_ptr<LineSearch> lineSearchFor(const SqpalOptions& options) {
  if (options.minimisesAlong)
    return std::make_unique<ExpandingSearch>(options.maxTrials, options.maxStep);
  return std::make_unique<ShorteningSearch>(options.maxTrials, 0.1 * options.accuracy);
}

}  // namespace

Sqpal::Sqpal(const SqpalOptions& options)
    : QuadraticSearch(lineSearchFor(options), options.accuracy), options_(options) {}

void Sqpal::beginIteration() {
  if (options_.steepestDescent) secondDerivatives_.reset(problem_.variables(), form());
}

bool Sqpal::findDirection() {
  relaxation_ = 0;
  setUp(subproblem_);
  if (solve(subproblem_)) return true;

  // The bounds may stand in the way of a constraint that is flat here. Better a direction that is
  // cut off at the bounds than none: the merit function judges it.
  std::fill(subproblem_.lower.begin(), subproblem_.lower.end(), -infinity);
  std::fill(subproblem_.upper.begin(), subproblem_.upper.end(), infinity);
  if (solve(subproblem_)) {
    cutAtBounds();
    return true;
  }
  for (double price = 1; price <= highestPrice; price *= 100) {
    if (!solveRelaxed(price)) return false;
    if (relaxation_ < mostRelaxation) return true;
  }
  return false;
}

Request Sqpal::assess() {
  ++summary_.iterations;
  if (isConverged()) return finish(OptimiserEnd::Converged);
  if (summary_.iterations > options_.maxIterations) return finish(OptimiserEnd::IterationLimit);
  updatePenalties();
  if (!makeDescent()) return finish(OptimiserEnd::NoDescent);

  const double length = DNRM2(direction_);
  const bool isLimited = options_.maxStep > 0 && length > options_.maxStep;
  return startLineSearch(isLimited ? options_.maxStep / length : 1,
                         options_.minimisesAlong ? stepToBounds() : infinity);
}

bool Sqpal::isConverged() const {
  return summary_.kuhnTucker <= options_.accuracy &&
         (options_.violation < 0 || isMet(options_.violation));
}

// How many times the direction fits between the point and the first bound it meets.
double Sqpal::stepToBounds() const {
  double longest = infinity;
  for (std::size_t i = 0; i < direction_.size(); ++i) {
    const double d = direction_[i], x = iterate_.x[i];
    if (d != 0) longest = std::min(longest, ((d < 0 ? problem_.lower : problem_.upper)[i] - x) / d);
  }
  return longest;
}

double Sqpal::merit() const { return augmentedLagrangian(meritPoint(), IdleTerms::Added); }

void Sqpal::findMeritSlopes(std::span<double> slopes) const {
  augmentedLagrangianSlopes(meritPoint(), IdleTerms::Added, slopes);
}

}  // namespace korvelt

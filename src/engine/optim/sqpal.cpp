#include "engine/optim/sqpal.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/optim/merit_function.h"
#include "numerics/constants.h"
#include "numerics/matrix_products.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double firstPenalty = 0.01;
constexpr double largestPenalty = 1e9;

void setToIdentity(Matrix& matrix) {
  std::fill(matrix.elements().begin(), matrix.elements().end(), 0.0);
  for (int i = 0; i < matrix.columns(); ++i) matrix(i, i) = 1;
}

}  // namespace

Sqpal::Sqpal(const SqpalOptions& options) : options_(options) {
  if (options.minimisesAlong) {
    lineSearch_ = std::make_unique<ExpandingSearch>(options.maxTrials, options.maxStep);
  } else {
    lineSearch_ = std::make_unique<ShorteningSearch>(options.maxTrials, 0.2);
  }
}

void Sqpal::start(const BoundedProblem& problem) {
  startIterate(problem);
  problem_.start(problem);
  const int n = problem_.variables(), count = problem_.multipliers();
  subproblem_.hessian.reset(n, n);
  setToIdentity(subproblem_.hessian);
  subproblem_.equalities = problem.equalities;
  multipliers_.assign(count, 0.0);
  penalties_.assign(count, firstPenalty);
  newMultipliers_.assign(count, 0.0);
  isActive_.assign(problem.constraints, 1);
  hessianTimesDirection_.assign(n, 0.0);
  lagrangianSlope_.assign(n, 0.0);
  newLagrangianSlope_.assign(n, 0.0);
  meritSlopes_.assign(n + count, 0.0);
  waiting_ = Waiting::ForStart;
}

Request Sqpal::next(Status answer) {
  const bool isAnswered = answer == Status::Ok;
  switch (waiting_) {
    case Waiting::ForStart:
      return ask(Request::Both, Waiting::ForFirstValues);
    case Waiting::ForFirstValues:
      problem_.chooseFactors(iterate_, options_.scaleObjective);
      if (!isAnswered || !problem_.takeValues(iterate_) || !problem_.takeGradients(iterate_)) {
        return finish(OptimiserEnd::EvaluationFailed);
      }
      return solveSubproblem();
    case Waiting::ForLook:
      return assess();
    case Waiting::ForTrial:
      return judgeTrial(isAnswered && problem_.takeValues(iterate_));
    case Waiting::ForGradients:
    case Waiting::ForMoreGradients:
      if (!isAnswered || !problem_.takeGradients(iterate_)) {
        return finish(OptimiserEnd::EvaluationFailed);
      }
      if (waiting_ == Waiting::ForGradients) updateHessian();
      return solveSubproblem();
    case Waiting::ForNothing:
      break;
  }
  return Request::Done;
}

Request Sqpal::ask(Request request, Waiting waiting) {
  waiting_ = waiting;
  countCalls(request);
  return request;
}

Request Sqpal::finish(OptimiserEnd end) {
  summary_.end = end;
  return ask(Request::Done, Waiting::ForNothing);
}

// ---- The direction

Request Sqpal::solveSubproblem() {
  if (!findDirection()) return finish(OptimiserEnd::InconsistentConstraints);
  std::fill(newMultipliers_.begin(), newMultipliers_.end(), 0.0);
  for (std::size_t k = 0; k < solution_.active.size(); ++k) {
    newMultipliers_[solution_.active[k]] = solution_.multipliers[k];
  }
  if (bindsWithOldGradient()) return ask(Request::Gradients, Waiting::ForMoreGradients);

  const std::span<const double> x = iterate_.x, direction = solution_.x;
  std::fill(hessianTimesDirection_.begin(), hessianTimesDirection_.end(), 0.0);
  FKYPMX(hessianTimesDirection_, subproblem_.hessian, direction);
  curvature_ = DDOT(hessianTimesDirection_, direction);
  findLagrangianSlope(lagrangianSlope_);
  summary_.kuhnTucker = kuhnTuckerMeasure();
  summary_.violation = problem_.violation(x);
  for (int k = 0; k < problem_.multipliers(); ++k) {
    summary_.multipliers[k] = problem_.outerMultiplier(k, newMultipliers_[k]);
  }
  return ask(Request::Iteration, Waiting::ForLook);
}

// Minimises the quadratic model of the Lagrangian subject to the linearised constraints.
bool Sqpal::findDirection() {
  const int n = problem_.variables();
  const std::span<const double> x = iterate_.x;
  subproblem_.gradient = problem_.df;
  subproblem_.constraints = problem_.dg;
  subproblem_.bounds.resize(problem_.constraints());
  for (int j = 0; j < problem_.constraints(); ++j) subproblem_.bounds[j] = -problem_.g[j];
  subproblem_.lower.resize(n);
  subproblem_.upper.resize(n);
  for (int i = 0; i < n; ++i) {
    subproblem_.lower[i] = problem_.lower[i] - x[i];
    subproblem_.upper[i] = problem_.upper[i] - x[i];
  }
  subproblem_.tolerance = 10 * std::numeric_limits<double>::epsilon() * DNRM2(x);
  if (solver_.solve(subproblem_, solution_) > 0) return true;

  // The bounds may stand in the way of a constraint that is flat here. Better a direction that is
  // cut off at the bounds than none: the merit function judges it.
  std::fill(subproblem_.lower.begin(), subproblem_.lower.end(), -infinity);
  std::fill(subproblem_.upper.begin(), subproblem_.upper.end(), infinity);
  if (solver_.solve(subproblem_, solution_) <= 0) return false;
  for (int i = 0; i < n; ++i) {
    double& d = solution_.x[i];
    d = std::min(std::max(d, problem_.lower[i] - x[i]), problem_.upper[i] - x[i]);
  }
  return true;
}

// A constraint that seemed to leave enough room kept the gradient of an earlier point. When it
// limits the step, its gradient is needed here.
bool Sqpal::bindsWithOldGradient() {
  iterate_.wantedGradients.clear();
  for (int j = 0; j < problem_.constraints(); ++j) {
    if (isActive_[j] != 0 || newMultipliers_[j] == 0) continue;
    isActive_[j] = 1;
    iterate_.wantedGradients.push_back(j);
  }
  return !iterate_.wantedGradients.empty();
}

double Sqpal::kuhnTuckerMeasure() const {
  const int m = problem_.constraints(), n = problem_.variables();
  double sum = std::abs(DDOT(problem_.df, solution_.x));
  for (int j = 0; j < m; ++j) sum += std::abs(problem_.g[j] * newMultipliers_[j]);
  for (int i = 0; i < n; ++i) {
    const double x = iterate_.x[i];
    // Only then is the bound sure to be finite.
    if (newMultipliers_[m + i] != 0)
      sum += std::abs((problem_.lower[i] - x) * newMultipliers_[m + i]);
    if (newMultipliers_[m + n + i] != 0) {
      sum += std::abs((problem_.upper[i] - x) * newMultipliers_[m + n + i]);
    }
  }
  return sum;
}

Request Sqpal::assess() {
  ++summary_.iterations;
  if (summary_.kuhnTucker <= options_.accuracy &&
      (options_.violation < 0 || summary_.violation <= options_.violation)) {
    chooseActive();
    return finish(OptimiserEnd::Converged);
  }
  if (summary_.iterations > options_.maxIterations) return finish(OptimiserEnd::IterationLimit);
  return startLineSearch();
}

// Whose gradients are worth their price at the next point: at least one constraint's.
void Sqpal::chooseActive() {
  const std::vector<double>& g = problem_.g;
  std::vector<int>& active = summary_.activeConstraints;
  active.clear();
  for (int j = 0; j < problem_.constraints(); ++j) {
    isActive_[j] = problem_.isEquality(j) || newMultipliers_[j] != 0 || g[j] <= options_.accuracy;
    if (isActive_[j] != 0) active.push_back(j);
  }
  if (active.empty() && !g.empty()) {
    active.push_back(static_cast<int>(std::min_element(g.begin(), g.end()) - g.begin()));
    isActive_[active.front()] = 1;
  }
}

// ---- The step

Request Sqpal::startLineSearch() {
  from_ = iterate_.x;
  fromMultipliers_ = multipliers_;
  updatePenalties();
  double merit = 0, slope = 0;
  if (!makeDescent(merit, slope)) return finish(OptimiserEnd::NoDescent);

  const double length = DNRM2(solution_.x);
  const bool isLimited = options_.maxStep > 0 && length > options_.maxStep;
  lineSearch_->start(merit, slope, isLimited ? options_.maxStep / length : 1,
                     options_.minimisesAlong ? stepToBounds() : infinity);
  return goToTrial();
}

// A penalty rises when the multiplier has moved away, and falls in the early iterations.
void Sqpal::updatePenalties() {
  const double factor =
      curvature_ > 0x1p-104 ? 2 * problem_.constraints() / (1 + curvature_) : largestPenalty;
  for (std::size_t k = 0; k < penalties_.size(); ++k) {
    const double moved = newMultipliers_[k] - multipliers_[k];
    double& r = penalties_[k];
    r = std::max(std::min(largestPenalty, factor * moved * moved),
                 std::min(r, summary_.iterations * std::sqrt(r)));
  }
}

// Raises the penalties until the merit function falls along the direction.
bool Sqpal::makeDescent(double& merit, double& slope) {
  const MeritPoint here{problem_, iterate_.x, multipliers_, penalties_};
  const std::size_t n = iterate_.x.size();
  for (;;) {
    merit = augmentedLagrangian(here, IdleTerms::Added);
    augmentedLagrangianSlopes(here, IdleTerms::Added, meritSlopes_);
    slope = DDOT(std::span(meritSlopes_).first(n), solution_.x);
    for (std::size_t k = 0; k < multipliers_.size(); ++k) {
      slope += meritSlopes_[n + k] * (newMultipliers_[k] - multipliers_[k]);
    }
    if (slope < 0) return true;
    bool canRise = false;
    for (double& r : penalties_) {
      r = std::min(10 * r, largestPenalty);
      canRise = canRise || r < largestPenalty;
    }
    if (!canRise) return false;
  }
}

// How many times the direction fits between the point and the first bound it meets.
double Sqpal::stepToBounds() const {
  double longest = infinity;
  for (std::size_t i = 0; i < from_.size(); ++i) {
    const double d = solution_.x[i];
    if (d == 0) continue;
    longest = std::min(longest, ((d < 0 ? problem_.lower[i] : problem_.upper[i]) - from_[i]) / d);
  }
  return longest;
}

Request Sqpal::goToTrial() {
  const double step = lineSearch_->step();
  for (std::size_t i = 0; i < from_.size(); ++i) iterate_.x[i] = from_[i] + step * solution_.x[i];
  for (std::size_t k = 0; k < multipliers_.size(); ++k) {
    multipliers_[k] = fromMultipliers_[k] + step * (newMultipliers_[k] - fromMultipliers_[k]);
  }
  return ask(Request::Values, Waiting::ForTrial);
}

Request Sqpal::judgeTrial(bool hasValues) {
  const MeritPoint here{problem_, iterate_.x, multipliers_, penalties_};
  const double merit = hasValues ? augmentedLagrangian(here, IdleTerms::Added) : notANumber;
  switch (lineSearch_->judge(merit)) {
    case LineSearch::Verdict::Again:
      return goToTrial();
    case LineSearch::Verdict::GivenUp:
      return finish(OptimiserEnd::LineSearchLimit);
    case LineSearch::Verdict::Accepted:
      break;
  }
  chooseActive();
  iterate_.wantedGradients = summary_.activeConstraints;
  return ask(Request::Gradients, Waiting::ForGradients);
}

// ---- The second derivatives

// Without the bounds: they would drop out of the difference of two slopes.
void Sqpal::findLagrangianSlope(std::span<double> slope) const {
  std::copy(problem_.df.begin(), problem_.df.end(), slope.begin());
  for (int j = 0; j < problem_.constraints(); ++j) {
    DAXPY(-newMultipliers_[j], problem_.dg.column(j), slope);
  }
}

// The BFGS formula for the step s and the change y of the slope, with Powell's damping, which keeps
// the matrix positive definite.
void Sqpal::updateHessian() {
  Matrix& hessian = subproblem_.hessian;
  if (options_.steepestDescent) return setToIdentity(hessian);
  const double step = lineSearch_->step();
  const double sBs = step * step * curvature_;
  if (!(sBs > 0)) return;

  findLagrangianSlope(newLagrangianSlope_);
  std::vector<double>&y = newLagrangianSlope_, &Bs = hessianTimesDirection_;
  DAXPY(-1, lagrangianSlope_, y);
  DSCAL(step, Bs);
  double sy = step * DDOT(solution_.x, y);
  if (sy < 0.2 * sBs) {
    const double share = 0.8 * sBs / (sBs - sy);
    DSCAL(share, y);
    DAXPY(1 - share, Bs, y);
    sy = 0.8 * sBs;  // more than the damped s'y: what little is known of the curvature counts less
  }
  DSCAL(1 / std::sqrt(sBs), Bs);
  DSCAL(1 / std::sqrt(sy), y);
  for (int j = 0; j < hessian.columns(); ++j) {
    for (int i = 0; i <= j; ++i) {
      hessian(i, j) += y[i] * y[j] - Bs[i] * Bs[j];
      hessian(j, i) = hessian(i, j);
    }
  }
}

}  // namespace korvelt

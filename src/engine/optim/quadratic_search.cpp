#include "engine/optim/quadratic_search.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <limits>

#include "numerics/constants.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double firstPenalty = 0.01;
constexpr double smallestPenalty = 1e-9, largestPenalty = 1e9;  // one of 0 could never rise again

}  // namespace

void QuadraticSearch::start(const BoundedProblem& problem) {
  startIterate(problem);
  problem_.start(problem);
  const int n = problem_.variables(), count = problem_.multipliers();
  secondDerivatives_.reset(n, form());
  direction_.assign(n, 0.0);
  multipliers_.assign(count, 0.0);
  newMultipliers_.assign(count, 0.0);
  penalties_.assign(count, firstPenalty);
  lagrangianSlope_.assign(n, 0.0);
  newSlope_.assign(n, 0.0);
  timesDirection_.assign(n, 0.0);
  meritSlopes_.assign(n + count, 0.0);
  relaxation_ = 0;
  subproblems_ = 0;
  wasCutShort_ = false;
  waiting_ = Waiting::ForStart;
}

void QuadraticSearch::resume(const BoundedProblem& problem) {
  const QuasiNewtonMatrix secondDerivatives = secondDerivatives_;
  const std::vector<double> multipliers = newMultipliers_;
  start(problem);
  assert(multipliers.size() == multipliers_.size());
  secondDerivatives_ = secondDerivatives;
  multipliers_ = multipliers;
}

Request QuadraticSearch::next(Status answer) {
  const bool isAnswered = answer == Status::Ok;
  switch (waiting_) {
    case Waiting::ForStart:
      return ask(Request::Both, Waiting::ForFirstValues);
    case Waiting::ForFirstValues:
      problem_.chooseFactors(iterate_, scalesObjective(iterate_.f));
      [[fallthrough]];
    case Waiting::ForValuesAgain:
      if (!isAnswered || !problem_.takeValues(iterate_) || !problem_.takeGradients(iterate_))
        return finish(OptimiserEnd::EvaluationFailed);
      beginIteration();
      return search();
    case Waiting::ForLook:
      return assess();
    case Waiting::ForTrial:
      return judgeTrial(isAnswered && problem_.takeValues(iterate_));
    case Waiting::ForGradients:
      if (!isAnswered || !problem_.takeGradients(iterate_))
        return finish(OptimiserEnd::EvaluationFailed);
      if (!updateSecondDerivatives()) return finish(OptimiserEnd::Underflow);
      renewFactors();
      beginIteration();
      return search();
    case Waiting::ForMoreGradients:
      if (!isAnswered || !problem_.takeGradients(iterate_))
        return finish(OptimiserEnd::EvaluationFailed);
      return search();
    case Waiting::ForNothing:
      break;
  }
  return Request::Done;
}

Request QuadraticSearch::ask(Request request, Waiting waiting) {
  waiting_ = waiting;
  countCalls(request);
  return request;
}

Request QuadraticSearch::finish(OptimiserEnd end) {
  summary_.end = end;
  return ask(Request::Done, Waiting::ForNothing);
}

Request QuadraticSearch::restart() {
  summary_.iterations = summary_.valueCalls = summary_.gradientCalls = subproblems_ = 0;
  if (waiting_ == Waiting::ForTrial) iterate_.x = from_;
  multipliers_ = newMultipliers_;
  std::fill(penalties_.begin(), penalties_.end(), firstPenalty);
  iterate_.wantedGradients = iterate_.wantedValues;
  return ask(Request::Both, Waiting::ForValuesAgain);
}

// ---- The direction

Request QuadraticSearch::search() {
  if (!findDirection()) return finish(OptimiserEnd::InconsistentConstraints);
  // A constraint that seemed to leave enough room kept the gradient of an earlier point. When it
  // limits the step, its gradient is needed here.
  problem_.findOutdated(newMultipliers_, iterate_.wantedGradients);
  if (!iterate_.wantedGradients.empty()) return ask(Request::Gradients, Waiting::ForMoreGradients);
  measureDirection();
  return ask(Request::Iteration, Waiting::ForLook);
}

void QuadraticSearch::setUp(QuadraticProgram& program) const {
  const int m = problem_.constraints(), n = problem_.variables();
  program.gradient = problem_.df;
  program.constraints = problem_.dg;
  program.equalities = problem_.equalities;
  program.bounds.resize(m);
  for (int j = 0; j < m; ++j) program.bounds[j] = -problem_.g[j];
  program.lower.resize(n);
  program.upper.resize(n);
  for (int i = 0; i < n; ++i) {
    program.lower[i] = problem_.lower[i] - iterate_.x[i];
    program.upper[i] = problem_.upper[i] - iterate_.x[i];
  }
  program.hessian = secondDerivatives_.matrix();
  program.isFactored = secondDerivatives_.isFactored();
  program.tolerance = 100 * std::numeric_limits<double>::epsilon() * DNRM2(iterate_.x);
}

// The program may have a further variable, or be without the constraints.
bool QuadraticSearch::solve(const QuadraticProgram& program) {
  ++subproblems_;
  subproblemResult_ = solver_.solve(program, solution_);
  if (subproblemResult_ <= 0) return false;
  const int m = problem_.constraints(), n = problem_.variables();
  const int general = program.constraints.columns();
  const int variables = static_cast<int>(program.gradient.size());
  std::copy_n(solution_.x.begin(), n, direction_.begin());
  std::fill(newMultipliers_.begin(), newMultipliers_.end(), 0.0);
  for (std::size_t k = 0; k < solution_.active.size(); ++k) {
    const int place = solution_.active[k], bound = place - general;
    if (bound < 0)
      newMultipliers_[place] = solution_.multipliers[k];
    else if (bound % variables < n)
      newMultipliers_[m + bound / variables * n + bound % variables] = solution_.multipliers[k];
  }
  return true;
}

// One more variable tells which part of the violations remains.
bool QuadraticSearch::solveRelaxed(double price) {
  const int m = problem_.constraints(), n = problem_.variables();
  setUp(relaxed_);
  relaxed_.gradient.push_back(0);
  relaxed_.lower.push_back(0);
  relaxed_.upper.push_back(infinity);  // 1 would do, but for rounding errors
  relaxed_.constraints.reset(n + 1, m);
  for (int j = 0; j < m; ++j) {
    const std::span<double> column = relaxed_.constraints.column(j);
    std::copy_n(problem_.dg.column(j).begin(), n, column.begin());
    column[n] = problem_.isEquality(j) || problem_.g[j] < 0 ? -problem_.g[j] : 0;
  }
  relaxed_.hessian.reset(n + 1, n + 1);
  for (int i = 0; i < n; ++i) {
    const std::span<const double> column = secondDerivatives_.matrix().column(i);
    std::copy(column.begin(), column.end(), relaxed_.hessian.column(i).begin());
  }
  relaxed_.hessian(n, n) = relaxed_.isFactored ? std::sqrt(price) : price;
  if (!solve(relaxed_)) return false;
  relaxation_ = solution_.x[n];
  return true;
}

void QuadraticSearch::cutAtBounds() {
  for (std::size_t i = 0; i < direction_.size(); ++i) {
    const double x = iterate_.x[i];
    direction_[i] = std::min(std::max(direction_[i], problem_.lower[i] - x), problem_.upper[i] - x);
  }
}

void QuadraticSearch::measureDirection() {
  curvature_ = secondDerivatives_.multiply(direction_, timesDirection_);
  findLagrangianSlope(lagrangianSlope_);
  summary_.kuhnTucker = kuhnTuckerMeasure();
  summary_.violation = problem_.violation(iterate_.x);
  problem_.findActive(newMultipliers_, accuracy_, summary_.activeConstraints);
  for (int k = 0; k < problem_.multipliers(); ++k)
    summary_.multipliers[k] = problem_.outerMultiplier(k, newMultipliers_[k]);
}

// The change of the objective along the direction, and every multiplier times the room that its
// constraint or bound leaves: all 0 at a minimum.
double QuadraticSearch::kuhnTuckerMeasure() const {
  const int m = problem_.constraints(), n = problem_.variables();
  double sum = std::abs(DDOT(problem_.df, direction_));
  const auto add = [&](int place, double room) {  // which is infinite where there is no bound
    if (newMultipliers_[place] != 0) sum += std::abs(newMultipliers_[place] * room);
  };
  for (int j = 0; j < m; ++j) add(j, problem_.g[j]);
  for (int i = 0; i < n; ++i) {
    add(m + i, iterate_.x[i] - problem_.lower[i]);
    add(m + n + i, problem_.upper[i] - iterate_.x[i]);
  }
  return sum;
}

// Without the bounds: they would drop out of the difference of two slopes.
void QuadraticSearch::findLagrangianSlope(std::span<double> slope) const {
  std::copy(problem_.df.begin(), problem_.df.end(), slope.begin());
  for (int j = 0; j < problem_.constraints(); ++j)
    DAXPY(-newMultipliers_[j], problem_.dg.column(j), slope);
}

// ---- The step

// A penalty rises when the multiplier has moved away, and falls in the early iterations. It also
// falls when the last step had to be cut short: one that is too large lets the search only creep
// along a curved constraint.
void QuadraticSearch::updatePenalties() {
  const double factor = curvature_ > 0x1p-104
                            ? 2 * problem_.constraints() / (1 + curvature_ - relaxation_)
                            : largestPenalty;
  for (std::size_t k = 0; k < penalties_.size(); ++k) {
    const double moved = newMultipliers_[k] - multipliers_[k];
    double& r = penalties_[k];
    const double fallen = wasCutShort_ ? std::max(0.1 * r, smallestPenalty) : r;
    r = std::max(std::min(largestPenalty, factor * moved * moved),
                 std::min(fallen, summary_.iterations * std::sqrt(r)));
  }
}

bool QuadraticSearch::makeDescent() {
  const std::size_t n = direction_.size();
  int furtherRises = 2;
  for (;;) {
    merit_ = merit();
    findMeritSlopes(meritSlopes_);
    slopeAlongDirection_ = DDOT(std::span(meritSlopes_).first(n), direction_);
    for (std::size_t k = 0; k < multipliers_.size(); ++k)
      slopeAlongDirection_ += meritSlopes_[n + k] * (newMultipliers_[k] - multipliers_[k]);
    // Where it hardly falls, the line search would be lost in the inaccuracy of the gradients. With
    // larger penalties it falls by up to the curvature.
    const bool fallsWell = slopeAlongDirection_ <= -0.25 * curvature_;
    if (slopeAlongDirection_ < 0 && (fallsWell || furtherRises-- == 0)) return true;
    bool canRise = false;
    for (double& r : penalties_) {
      r = std::clamp(10 * r, smallestPenalty, largestPenalty);
      canRise = canRise || r < largestPenalty;
    }
    if (!canRise) return false;
  }
}

Request QuadraticSearch::startLineSearch(double firstStep, double longestStep) {
  from_ = iterate_.x;
  fromMultipliers_ = multipliers_;
  firstStep_ = std::min(firstStep, longestStep);
  lineSearch_->start(merit_, slopeAlongDirection_, firstStep, longestStep);
  return goToTrial();
}

Request QuadraticSearch::goToTrial() {
  const double step = lineSearch_->step();
  for (std::size_t i = 0; i < from_.size(); ++i) {
    // The bounds hold to the last digit: functions may end there.
    iterate_.x[i] =
        std::min(std::max(from_[i] + step * direction_[i], problem_.lower[i]), problem_.upper[i]);
  }
  for (std::size_t k = 0; k < multipliers_.size(); ++k)
    multipliers_[k] = fromMultipliers_[k] + step * (newMultipliers_[k] - fromMultipliers_[k]);
  return ask(Request::Values, Waiting::ForTrial);
}

Request QuadraticSearch::judgeTrial(bool hasValues) {
  switch (lineSearch_->judge(hasValues ? merit() : notANumber)) {
    case LineSearch::Verdict::Again:
      return goToTrial();
    case LineSearch::Verdict::GivenUp:
      return giveUpLineSearch();
    case LineSearch::Verdict::Accepted:
      wasCutShort_ = lineSearch_->step() < 0.5 * firstStep_;
      break;
  }
  problem_.findActive(multipliers_, accuracy_, iterate_.wantedGradients);
  return ask(Request::Gradients, Waiting::ForGradients);
}

// The BFGS formula for the step s and the change y of the slope, with Powell's damping: a step
// along which the slope hardly rises is mixed with what was expected of it.
bool QuadraticSearch::updateSecondDerivatives() {
  const double step = lineSearch_->step();
  const double sBs = step * step * curvature_;
  if (!(sBs > 0)) return true;

  findLagrangianSlope(newSlope_);
  std::vector<double>&y = newSlope_, &Bs = timesDirection_;
  DAXPY(-1, lagrangianSlope_, y);
  DSCAL(step, Bs);
  double sy = step * DDOT(direction_, y);
  if (sy < 0.2 * sBs) {
    const double share = 0.8 * sBs / (sBs - sy);
    DSCAL(share, y);
    DAXPY(1 - share, Bs, y);
    // The mixture has s'y = 0.2 s'Bs. Taking it for more keeps a misleading y, as from the edge of
    // the functions' domain, from making the matrix so large that the search believes itself done.
    sy = 0.8 * sBs;
  }
  DSCAL(1 / std::sqrt(sBs), Bs);
  DSCAL(1 / std::sqrt(sy), y);
  return secondDerivatives_.update(y, Bs);
}

// Where a limit state flattens out, as for rare values of exponential variables, no penalty would
// be large enough. The merit function stays the same.
void QuadraticSearch::renewFactors() {
  for (const int j : iterate_.wantedGradients) {
    const double change = problem_.renewFactor(j);
    if (change == 1) continue;
    multipliers_[j] /= change;
    penalties_[j] = std::max(penalties_[j] / (change * change), smallestPenalty);
  }
}

}  // namespace korvelt

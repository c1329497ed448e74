#include "engine/optim/sqp.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "numerics/constants.h"
#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double highestMeritPenalty = 1e6;

}  // namespace

Sqp::Sqp(const SqpOptions& options, RunHistory* history)
    : QuadraticSearch(std::make_unique<ShorteningSearch>(options.maxTrials, 0.1 * options.accuracy),
                      options.accuracy),
      options_(options),
      report_(options.report, options.preciseBounds, history) {}

void Sqp::start(const BoundedProblem& problem) {
  QuadraticSearch::start(problem);
  meritSlopes_.assign(problem_.variables() + problem_.multipliers(), 0.0);
  maxIterations_ = options_.maxIterations;
  usesPenalty_ = false;
  report_.header(options_);
  beginRun();
}

void Sqp::beginRun() {
  nearlySolved_ = 0;
  relaxation_ = 0;
  price_ = 1;
}

bool Sqp::scalesObjective(double firstValue) const {
  return options_.scaleBound > 0 && std::abs(firstValue) >= options_.scaleBound;
}

QuasiNewtonMatrix::Form Sqp::form() const {
  return problem_.variables() <= options_.mostPlain ? QuasiNewtonMatrix::Form::Plain
                                                    : QuasiNewtonMatrix::Form::Factored;
}

void Sqp::beginIteration() {
  if (summary_.iterations == 0)
    report_.scaling(problem_.constraints() > 0);
  else
    report_.lineSearch(lineSearch_->trials(), lineSearch_->step());
  report_.iteration(summary_.iterations, iterate_, summary_.multipliers);
}

// ---- The direction

bool Sqp::findDirection() {
  kind_ = Direction::Plain;
  setUp(subproblem_);
  if (!options_.relaxesAlways) {
    relaxation_ = 0;
    if (solve(subproblem_)) return true;
  }
  setFirstPrice();
  return findRelaxedDirection();
}

// The last step tells what the constraints may be worth.
void Sqp::setFirstPrice() {
  const double step = lineSearch_->step();
  if (summary_.iterations == 0 || !(curvature_ > 0)) return;
  const double root =
      2 * std::abs(objectiveSlope_) * step * std::sqrt(curvature_) / (1 - relaxation_);
  price_ = std::min(std::max(root * root, 1.0), highestPrice);
}

bool Sqp::findRelaxedDirection() {
  kind_ = Direction::Relaxed;
  for (;; price_ *= 100) {
    if (!solveRelaxed(price_)) return findMeritDirection();
    report_.relaxation(relaxation_, price_);
    if (relaxation_ < mostRelaxation) return true;
    if (price_ >= highestPrice) return findMeritDirection();
  }
}

// Down the augmented Lagrangian, whatever the linearised constraints say.
bool Sqp::findMeritDirection() {
  const int n = problem_.variables(), m = problem_.constraints();
  kind_ = Direction::Merit;
  report_.meritDirection();
  meritMultipliers_ = multipliers_;
  setUp(boxed_);
  boxed_.constraints.reset(n, 0);
  boxed_.bounds.clear();
  boxed_.equalities = 0;
  augmentedLagrangianSlopes(meritPoint(), IdleTerms::Subtracted, meritSlopes_);
  std::copy_n(meritSlopes_.begin(), n, boxed_.gradient.begin());
  if (!solve(boxed_)) return false;
  for (int j = 0; j < m; ++j) newMultipliers_[j] = multipliers_[j] - meritSlopes_[n + j];
  return true;
}

// When the merit function does not fall along the present direction.
bool Sqp::findOtherDirection() {
  if (kind_ == Direction::Relaxed && curvature_ >= options_.accuracy && price_ < highestPrice) {
    price_ *= 100;
    return findRelaxedDirection();
  }
  return findMeritDirection();
}

Request Sqp::assess() {
  ++summary_.iterations;
  for (;;) {
    objectiveSlope_ = DDOT(problem_.df, direction_);
    const bool hasMoved = summary_.iterations > 1;
    report_.measures(iterate_, summary_,
                     {.relaxation = relaxation_,
                      .lagrangianNorm = lagrangianNorm(),
                      .trials = hasMoved ? lineSearch_->trials() : 0,
                      .step = hasMoved ? lineSearch_->step() : 0});
    const Verdict verdict = judge();
    if (verdict == Verdict::Converged) return finish(OptimiserEnd::Converged);
    if (summary_.iterations >= maxIterations_) return finish(OptimiserEnd::IterationLimit);
    if (verdict == Verdict::GoOn) {
      adaptPenalties();
      report_.penalties(curvature_, penalties_);
      penaltiesBefore_ = penalties_;
      if (makeDescent()) break;
      penalties_ = penaltiesBefore_;
    }
    if (kind_ == Direction::Merit) {
      return finish(verdict == Verdict::AtRest ? OptimiserEnd::Infeasible
                                               : OptimiserEnd::NoDescent);
    }
    if (!findOtherDirection()) return finish(OptimiserEnd::InconsistentConstraints);
    measureDirection();
  }
  // The penalties are part of the function that a merit direction leads down.
  if (kind_ == Direction::Merit) findLagrangianSlope(lagrangianSlope_);
  report_.slope(slopeAlongDirection());
  return startLineSearch(1, 1);
}

Sqp::Verdict Sqp::judge() {
  constexpr double tiny = 2.5 * std::numeric_limits<double>::epsilon();
  const double accuracy = options_.accuracy, root = std::sqrt(accuracy);
  if (curvature_ < tiny * tiny) {
    if (isMet(root)) return Verdict::Converged;
    return curvature_ > 0 ? Verdict::GoOn : Verdict::AtRest;
  }
  if (summary_.kuhnTucker >= accuracy || !isMet(root)) return Verdict::GoOn;
  const bool isFlat = lagrangianNorm() <= std::sqrt(root) || curvature_ <= accuracy;
  return isFlat || ++nearlySolved_ >= 3 ? Verdict::Converged : Verdict::GoOn;
}

// The largest component of the Lagrangian's slope, bounds included.
double Sqp::lagrangianNorm() const {
  const int n = problem_.variables(), m = problem_.constraints();
  double largest = 0;
  for (int i = 0; i < n; ++i) {
    const double bounds = newMultipliers_[m + i] - newMultipliers_[m + n + i];
    largest = std::max(largest, std::abs(lagrangianSlope_[i] - bounds));
  }
  return largest;
}

void Sqp::findLagrangianSlope(std::span<double> slope) const {
  if (kind_ != Direction::Merit) return QuadraticSearch::findLagrangianSlope(slope);
  const MeritPoint at{problem_, iterate_.x, meritMultipliers_, penalties_};
  augmentedLagrangianSlopes(at, IdleTerms::Subtracted, meritSlopes_);
  std::copy_n(meritSlopes_.begin(), slope.size(), slope.begin());
}

// ---- The merit function

void Sqp::adaptPenalties() {
  if (kind_ == Direction::Merit) {
    // It would not be needed if the constraints counted for enough.
    for (double& r : penalties_) r = std::max(r, std::min(10 * r, highestMeritPenalty));
  } else if (usesPenalty_) {
    for (std::size_t k = 0; k < penalties_.size(); ++k) {
      const double size = std::abs(newMultipliers_[k]);
      penalties_[k] = std::max(size, 0.5 * (penalties_[k] + size));
    }
  } else {
    updatePenalties();
  }
}

double Sqp::merit() const {
  return usesPenalty_ ? exactPenalty(meritPoint())
                      : augmentedLagrangian(meritPoint(), IdleTerms::Subtracted);
}

void Sqp::findMeritSlopes(std::span<double> slopes) const {
  if (usesPenalty_)
    exactPenaltySlopes(meritPoint(), slopes);
  else
    augmentedLagrangianSlopes(meritPoint(), IdleTerms::Subtracted, slopes);
}

// ---- The end, or another beginning

// The augmented Lagrangian may ask for too much: the exact penalty function is the second try.
Request Sqp::giveUpLineSearch() {
  if (usesPenalty_) return finish(OptimiserEnd::LineSearchLimit);
  report_.failure(OptimiserEnd::LineSearchLimit, 0);
  reportConclusion();
  usesPenalty_ = true;
  beginRun();
  return restart();
}

Request Sqp::finish(OptimiserEnd end) {
  if (end != OptimiserEnd::EvaluationFailed) {
    const bool isDescent = end == OptimiserEnd::NoDescent;
    if (end != OptimiserEnd::Converged)
      report_.failure(end, isDescent ? slopeAlongDirection() : -subproblemResult());
    reportConclusion();
    if (end != OptimiserEnd::Converged && canRestart()) {
      maxIterations_ -= 10;
      usesPenalty_ = false;
      report_.restart();
      beginRun();
      return restart();
    }
  }
  return QuadraticSearch::finish(end);
}

bool Sqp::canRestart() const {
  return options_.restarts && maxIterations_ >= options_.maxIterations / 2 && maxIterations_ > 10;
}

void Sqp::reportConclusion() const {
  report_.conclusion(iterate_, summary_, subproblems(), problem_.lower, problem_.upper);
}

}  // namespace korvelt

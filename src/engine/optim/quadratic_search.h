// The frame of both optimisers: sequential quadratic programming.
//
// In every iteration a quadratic program gives the direction and the multipliers: the second
// derivatives are those that the gradients seen so far suggest, the constraints are linearised. A
// line search then goes along the direction, with the multipliers, until a merit function falls.
// Inequalities that are met with room to spare cost no gradients.
//
// The two methods fill in where they differ: how they find a direction, when they are content, and
// what they do when the usual way leads nowhere.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/optim/line_search.h"
#include "engine/optim/merit_function.h"
#include "engine/optim/optimiser.h"
#include "engine/optim/quasi_newton_matrix.h"
#include "engine/optim/scaled_problem.h"
#include "numerics/quadratic_program.h"

namespace korvelt {

class QuadraticSearch : public Optimiser {
 public:
  void start(const BoundedProblem& problem) override;

  // The same for a problem of the same size that hardly differs from the last one: what that run
  // found out about the second derivatives and the multipliers shortens this one.
  void resume(const BoundedProblem& problem);

  Request next(Status answer) final;

 protected:
  // Inequalities that are met by more than `accuracy` count as not active.
  QuadraticSearch(std::unique_ptr<LineSearch> lineSearch, double accuracy)
      : lineSearch_(std::move(lineSearch)), accuracy_(accuracy) {}

  // ---- What a method fills in

  virtual bool scalesObjective(double firstValue) const = 0;
  virtual QuasiNewtonMatrix::Form form() const = 0;
  virtual void beginIteration() = 0;
  virtual bool findDirection() = 0;  // by solve(); false when there is none
  virtual Request assess() = 0;      // the direction: ends the run or starts a line search
  virtual double merit() const = 0;
  virtual void findMeritSlopes(std::span<double> slopes) const = 0;
  virtual Request giveUpLineSearch() = 0;
  virtual Request finish(OptimiserEnd end);

  // ---- What it can use

  // The quadratic program at x, and its solution as direction and multipliers.
  void setUp(QuadraticProgram& program) const;
  [[nodiscard]] bool solve(const QuadraticProgram& program);
  int subproblems() const { return subproblems_; }            // that were solved
  int subproblemResult() const { return subproblemResult_; }  // of the last one, as from the solver

  void cutAtBounds();  // the direction

  // The same for linearised constraints that contradict one another: a part of them, relaxation_,
  // need not be met yet. The lower its price, the larger it is; near 1 nothing is gained.
  [[nodiscard]] bool solveRelaxed(double price);
  static constexpr double mostRelaxation = 0.9;
  static constexpr double highestPrice = 1e6;

  // What a direction is judged by: the measures of the summary, its curvature, the slope.
  void measureDirection();

  // Whether the constraints are met well enough. A first point must meet them better, for one step
  // makes it much better: near the origin a search would otherwise be content with its start.
  bool isMet(double largestViolation) const {
    return summary_.violation <= (summary_.iterations == 1 ? 0.01 : 1) * largestViolation;
  }

  // Raises the penalties until the merit function falls along the direction. False when even the
  // largest don't help.
  [[nodiscard]] bool makeDescent();
  void updatePenalties();
  Request startLineSearch(double firstStep, double longestStep);
  double slopeAlongDirection() const { return slopeAlongDirection_; }

  // The function whose second derivatives are approximated.
  virtual void findLagrangianSlope(std::span<double> slope) const;

  // Begins again with all that has been learnt so far, here or, when a line search has failed,
  // where that began.
  Request restart();

  MeritPoint meritPoint() const { return {problem_, iterate_.x, multipliers_, penalties_}; }

  ScaledProblem problem_;
  QuasiNewtonMatrix secondDerivatives_;
  QuadraticProgram subproblem_;
  QuadraticSolution solution_;
  std::vector<double> direction_;
  // In the order of ScaledProblem: of the last subproblem, and of the merit function.
  std::vector<double> newMultipliers_, multipliers_, penalties_;
  double relaxation_ = 0;
  double curvature_ = 0;  // direction' B direction
  std::vector<double> lagrangianSlope_;
  std::unique_ptr<LineSearch> lineSearch_;

 private:
  enum class Waiting {
    ForStart,
    ForFirstValues,
    ForValuesAgain,
    ForLook,
    ForTrial,
    ForGradients,
    ForMoreGradients,
    ForNothing
  };

  Request ask(Request request, Waiting waiting);
  Request search();
  Request goToTrial();
  Request judgeTrial(bool hasValues);
  bool updateSecondDerivatives();
  void renewFactors();
  double kuhnTuckerMeasure() const;

  double accuracy_;
  Waiting waiting_ = Waiting::ForNothing;
  QuadraticSolver solver_;
  QuadraticProgram relaxed_;
  int subproblems_ = 0, subproblemResult_ = 0;
  std::vector<double> from_, fromMultipliers_;  // where the line search began
  double merit_ = 0, slopeAlongDirection_ = 0;  // there
  double firstStep_ = 1;                        // that it tried
  bool wasCutShort_ = false;                    // its result was much shorter
  std::vector<double> timesDirection_;          // B direction
  std::vector<double> newSlope_;
  std::vector<double> meritSlopes_;
};

}  // namespace korvelt

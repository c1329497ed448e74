// The SQPAL iteration: sequential quadratic programming on an augmented Lagrangian.
//
//   Sqpal search({.accuracy = 1e-7});
//   search.start({.start = {0.01, 0.01}, .lower = {-25, -25}, .upper = {25, 25},
//                 .constraints = 1, .equalities = 1});
//   const Status status = minimise(search, [&](Request request, Iterate& at) { ... });
//   if (status == Status::Ok && search.summary().end == OptimiserEnd::Converged) ...
//
// In every iteration a quadratic program gives the direction and the multipliers: the second
// derivatives are those that the gradients seen so far suggest, the constraints are linearised. A
// line search then goes along the direction, with the multipliers, until the merit function falls.
// Inequalities that are met with room to spare cost no gradients.
#pragma once

#include <memory>

#include "engine/optim/line_search.h"
#include "engine/optim/optimiser.h"
#include "engine/optim/scaled_problem.h"
#include "numerics/quadratic_program.h"

namespace korvelt {

struct SqpalOptions {
  double accuracy = 0.001726335;    // of the Kuhn-Tucker measure
  double violation = 0.0415491877;  // largest sum of violations; below 0: is not looked at
  int maxIterations = 40;
  int maxTrials = 10;            // evaluations in one line search
  double maxStep = 0;            // longest first step of a line search; 0: no limit
  bool steepestDescent = false;  // forgets the second derivatives in every iteration
  bool scaleObjective = false;   // by the root of its first value
  // The line search looks for the minimum along the direction, up to `maxStep` (above 0) times its
  // length, instead of being content with a lower point. For cheap functions far from quadratic.
  bool minimisesAlong = false;
};

class Sqpal : public Optimiser {
 public:
  explicit Sqpal(const SqpalOptions& options = {});

  void start(const BoundedProblem& problem) override;
  Request next(Status answer) override;

 private:
  enum class Waiting {
    ForStart,
    ForFirstValues,
    ForLook,
    ForTrial,
    ForGradients,
    ForMoreGradients,
    ForNothing
  };

  Request ask(Request request, Waiting waiting);
  Request finish(OptimiserEnd end);

  Request solveSubproblem();
  bool findDirection();
  bool bindsWithOldGradient();
  double kuhnTuckerMeasure() const;
  Request assess();
  void chooseActive();
  Request startLineSearch();
  void updatePenalties();
  bool makeDescent(double& merit, double& slope);
  double stepToBounds() const;
  Request goToTrial();
  Request judgeTrial(bool hasValues);
  void findLagrangianSlope(std::span<double> slope) const;
  void updateHessian();

  SqpalOptions options_;
  std::unique_ptr<LineSearch> lineSearch_;
  Waiting waiting_ = Waiting::ForNothing;
  ScaledProblem problem_;

  QuadraticProgram subproblem_;  // its Hessian approximates that of the Lagrangian
  QuadraticSolver solver_;
  QuadraticSolution solution_;
  std::vector<double> newMultipliers_;           // of the subproblem, in the order of ScaledProblem
  std::vector<double> multipliers_, penalties_;  // of the merit function
  std::vector<char> isActive_;                   // the constraints whose gradients are up to date

  std::vector<double> from_, fromMultipliers_;  // where the line search begins
  std::vector<double> hessianTimesDirection_;
  double curvature_ = 0;  // direction' Hessian direction
  std::vector<double> lagrangianSlope_, newLagrangianSlope_;
  std::vector<double> meritSlopes_;
};

}  // namespace korvelt

// The SQPAL iteration: sequential quadratic programming on an augmented Lagrangian.
//
//   Sqpal search({.accuracy = 1e-7});
//   search.start({.start = {0.01, 0.01}, .lower = {-25, -25}, .upper = {25, 25},
//                 .constraints = 1, .equalities = 1});
//   const Status status = minimise(search, [&](Request request, Iterate& at) { ... });
//   if (status == Status::Ok && search.summary().end == OptimiserEnd::Converged) ...
#pragma once

#include "engine/optim/quadratic_search.h"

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

class Sqpal : public QuadraticSearch {
 public:
  explicit Sqpal(const SqpalOptions& options = {});

 private:
  bool scalesObjective(double) const override { return options_.scaleObjective; }
  QuasiNewtonMatrix::Form form() const override { return QuasiNewtonMatrix::Form::Plain; }
  void beginIteration() override;
  bool findDirection() override;
  Request assess() override;
  double merit() const override;
  void findMeritSlopes(std::span<double> slopes) const override;
  Request giveUpLineSearch() override { return finish(OptimiserEnd::LineSearchLimit); }

  bool isConverged() const;
  double stepToBounds() const;

  SqpalOptions options_;
};

}  // namespace korvelt

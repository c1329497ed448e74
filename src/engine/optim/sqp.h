// Sequential quadratic programming that does not give up soon. Where the linearised constraints
// contradict one another, they are relaxed, at a price that rises until the relaxation is small;
// when that fails, too, the direction leads down the augmented Lagrangian itself. A line search
// that fails is tried again with another merit function.
//
//   Sqp search({.accuracy = 1e-7}, &history);
//   search.start({.start = {0.01, 0.01}, .lower = {-25, -25}, .upper = {25, 25},
//                 .constraints = 1, .equalities = 1});
//   const Status status = minimise(search, [&](Request request, Iterate& at) { ... });
//   if (status == Status::Ok && search.summary().end == OptimiserEnd::Converged) ...
#pragma once

#include "engine/optim/quadratic_search.h"
#include "engine/optim/sqp_report.h"

namespace korvelt {

struct SqpOptions {
  // Of the Kuhn-Tucker measure; its root is that of the sum of violations.
  double accuracy = 0.00172633;
  int maxIterations = 40;
  int maxTrials = 10;          // evaluations in one line search
  double scaleBound = -1;      // above 0: an objective that starts at least there is scaled down
  int mostPlain = 20;          // with more variables the second derivatives are kept as factors
  bool relaxesAlways = false;  // doesn't try the constraints as they are first
  // A search that fails begins again where it ended, each time with ten iterations less, until half
  // of them are left.
  bool restarts = false;
  SqpReportLevel report = SqpReportLevel::None;
  bool preciseBounds = false;  // the report shows the distances from the bounds with all digits
};

class Sqp : public QuadraticSearch {
 public:
  // Reports into `history`, which must outlive the search.
  explicit Sqp(const SqpOptions& options = {}, RunHistory* history = nullptr);

  void start(const BoundedProblem& problem) override;

 private:
  enum class Direction { Plain, Relaxed, Merit };
  enum class Verdict { GoOn, Converged, AtRest };

  bool scalesObjective(double firstValue) const override;
  QuasiNewtonMatrix::Form form() const override;
  void beginIteration() override;
  bool findDirection() override;
  Request assess() override;
  double merit() const override;
  void findMeritSlopes(std::span<double> slopes) const override;
  void findLagrangianSlope(std::span<double> slope) const override;
  Request giveUpLineSearch() override;
  Request finish(OptimiserEnd end) override;

  void beginRun();
  void setFirstPrice();
  bool findRelaxedDirection();
  bool findMeritDirection();
  bool findOtherDirection();
  Verdict judge();
  double lagrangianNorm() const;
  void adaptPenalties();
  bool canRestart() const;
  void reportConclusion() const;

  SqpOptions options_;
  SqpReport report_;
  int maxIterations_ = 0;     // what restarts have left of them
  bool usesPenalty_ = false;  // as merit function, in place of the augmented Lagrangian
  int nearlySolved_ = 0;      // iterations in which only the slope was too large

  Direction kind_ = Direction::Plain;
  double objectiveSlope_ = 0;  // along the direction
  double price_ = 1;           // of a relaxation
  QuadraticProgram boxed_;     // without constraints
  // The function that a merit direction leads down.
  std::vector<double> meritMultipliers_;
  mutable std::vector<double> meritSlopes_;
  std::vector<double> penaltiesBefore_;
};

}  // namespace korvelt

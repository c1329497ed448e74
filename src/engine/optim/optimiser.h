// Constrained minimisation: min f(x) with g_j(x) = 0 for the first constraints, g_j(x) >= 0 for the
// others, and every x between its bounds.
//
// An optimiser never calls the functions itself. It asks, and the caller answers in the iterate:
//
//   Sqp sqp(options, history);
//   sqp.start(problem);
//   Status status = minimise(sqp, [&](Request request, Iterate& at) { ...; return Status::Ok; });
//   if (status == Status::Ok && sqp.summary().end == OptimiserEnd::Converged) use(sqp.iterate().x);
//
// Every optimiser is an object with its own work space, so a function may run a search of its own.
// The space is kept from one start to the next: nothing is allocated while it runs, nor by a new
// start of the same size.
#pragma once

#include <vector>

#include "base/function_ref.h"
#include "engine/basis/status.h"
#include "numerics/matrix.h"

namespace korvelt {

class RunHistory;

struct BoundedProblem {
  std::vector<double> start, lower, upper;  // one each for every variable
  int constraints = 0;
  int equalities = 0;  // the first ones
};

enum class Request {
  Values,     // f and g at x
  Gradients,  // df and dg at x, where the values have been given before
  Both,
  Iteration,  // nothing: an iteration is complete, and the caller may look at it
  Done        // nothing: the run has ended, the summary says how
};

// What the optimiser and its caller exchange. The optimiser sets x and the two lists; the caller
// fills the values, unscaled, and sees them unscaled whenever it is called.
struct Iterate {
  std::vector<double> x;
  double f = 0;
  std::vector<double> df;
  std::vector<double> g;
  Matrix dg;  // column j is the gradient of constraint j
  // The constraints, counted from 0, that are needed. What stands in the other places is not read.
  std::vector<int> wantedValues, wantedGradients;
};

enum class OptimiserEnd {
  Running,
  Converged,
  IterationLimit,
  LineSearchLimit,          // too many trial points in one line search
  NoDescent,                // the merit function does not fall along the search direction
  InconsistentConstraints,  // the subproblem has no solution
  Underflow,                // the approximation of the second derivatives is no longer positive
  EvaluationFailed
};

struct OptimiserSummary {
  OptimiserEnd end = OptimiserEnd::Running;
  int iterations = 0;
  int valueCalls = 0, gradientCalls = 0;
  double kuhnTucker = 0;            // how far the conditions of a minimum are from being met
  double violation = 0;             // sum of the violations of the constraints, unscaled
  std::vector<double> multipliers;  // of the constraints, then of lower and of upper bounds
  std::vector<int> activeConstraints;
};

class Optimiser {
 public:
  virtual ~Optimiser() = default;

  // Begins a new run.
  virtual void start(const BoundedProblem& problem) = 0;

  // Goes on until something is needed. `answer` says how the last request went: Failed means that
  // the functions have no value at this x, and the optimiser tries to go on without it.
  virtual Request next(Status answer) = 0;

  Iterate& iterate() { return iterate_; }
  const OptimiserSummary& summary() const { return summary_; }

 protected:
  Iterate iterate_;
  OptimiserSummary summary_;
};

// Runs a started optimiser to its end. Returns Ok whenever it came to one, even if without a
// solution; Error and Interrupted of the functions end the run and are returned at once. `answer`
// is also called with Request::Iteration.
Status minimise(Optimiser& optimiser, FunctionRef<Status(Request, Iterate&)> answer);

// ---- The two methods: Sqp(SqpOptions, RunHistory&) in sqp.h, Sqpal(SqpalOptions) in sqpal.h

// Sequential quadratic programming with an extra variable that keeps the linearised constraints
// consistent. Writes its report into the run history.
struct SqpOptions {
  double accuracy = 0.00172633;
  int maxIterations = 40;
  int maxTrials = 10;      // evaluations in one line search
  double scaleBound = -1;  // above 0: scales functions whose first value is at least this large
  bool fullMatrix = true;  // keeps the quasi-Newton matrix itself; false: its factors
  int printLevel = 0;
  bool preciseBounds = false;  // the report shows distances from the bounds with all digits
};

// The SQPAL iteration: like the above, without the extra variable and with penalties that can also
// fall. Its caller reports.
struct SqpalOptions {
  double accuracy = 0.001726335;    // of the Kuhn-Tucker measure
  double violation = 0.0415491877;  // largest sum of violations; below 0: is not looked at
  int maxIterations = 40;
  int maxTrials = 10;
  double maxStep = 0;            // longest first step of a line search; 0: no limit
  bool steepestDescent = false;  // forgets the second derivatives in every iteration
  bool scaleObjective = false, scaleConstraints = false;  // by the roots of their first values
};

}  // namespace korvelt

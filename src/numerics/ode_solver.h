// Ordinary differential equations: integrates dy/dt = f(t, y) from a point t to a point tout.
//
//   OdeSolver solver;  // serves one integration after the other without allocating again
//   solver.options.mostSteps = 5000;
//   const auto rotation = [](double, std::span<const double> y, std::span<double> slope) {
//     slope[0] = y[1];
//     slope[1] = -y[0];
//     return Status::Ok;
//   };
//   std::array y = {0.0, 1.0};
//   double t = 0;
//   if (ODESOL(solver, OdeCall::Start, rotation, y, t, 10) != OdeEnd::Done) return Status::Failed;
//
// The solver picks its steps, its order and its method: Adams formulas where they are stable, the
// backward differentiation formulas where the equations are stiff. It allocates when a problem
// starts, never during a step.
#pragma once

#include <span>
#include <vector>

#include "numerics/ode_stepper.h"

namespace korvelt {

enum class OdeCall {
  Start,            // a new problem at t with the values y
  GoOn,             // from where the last call ended; only tout, task and limit may differ
  GoOnWithChanges,  // the same after other options were changed, or with fewer equations
};

enum class OdeTask {
  Reach,             // steps past tout and interpolates there
  OneStep,           // takes one step
  ReachOrPass,       // stops at the first step end at or behind tout
  ReachWithinLimit,  // as `Reach`, but never evaluates f behind `limit`
  OneStepWithinLimit,
};

struct OdeOptions {
  OdeTask task = OdeTask::Reach;
  double limit = 0;  // for the two tasks that have one: at tout or behind it

  // The local error of y[i] is kept below relativeTolerance * |y[i]| + absoluteTolerance. Where
  // equations need tolerances of their own, the vectors take the place of the single values.
  double relativeTolerance = 1e-10;
  double absoluteTolerance = 1e-10;
  std::vector<double> relativeTolerances;
  std::vector<double> absoluteTolerances;

  int mostSteps = 500;  // in one call

  double firstStep = 0;    // 0: the solver finds one
  double largestStep = 0;  // 0: no bound
  double smallestStep = 0;

  int highestAdamsOrder = adamsOrders;  // or less; both orders are read at the start only
  int highestBdfOrder = bdfOrders;

  OdeJacobian jacobian;  // by differences of f, full, unless said otherwise
};

struct OdeReport {
  double usedStep, nextStep;
  double reached;         // the end of the last step, at or behind the returned t
  double switched;        // t of the last change of method, or the start
  double toleranceScale;  // after `TooAccurate` (or `IllegalInput` for this reason): multiply the
                          // tolerances by this
  int steps, functionCalls, jacobians;
  int usedOrder, nextOrder;
  OdeMethod usedMethod, nextMethod;
  int worstEquation;  // after `LargeError` and `NoSolution`: the equation with the largest error,
                      // from 0
};

class OdeSolver {
 public:
  OdeOptions options;
  OdeReport report() const;

 private:
  friend OdeEnd ODESOL(OdeSolver&, OdeCall, OdeFunction, std::span<double>, double&, double);
  friend Status OINTDY(const OdeSolver&, double, int, std::span<double>);

  OdeEnd integrate(OdeCall call, OdeFunction f, std::span<double> y, double& t, double tout);
  bool takeOptions(OdeCall call, int equations);
  OdeEnd begin(OdeFunction f, std::span<const double> y, double t, double tout);
  double firstStep(std::span<const double> y, double t, double tout) const;
  bool setWeights();
  bool canGoOnTo(double tout) const;
  bool arrived(bool afterStep, double tout, std::span<double> y, double& t);
  bool atLimit();
  OdeEnd endEarly(OdeEnd why, std::span<double> y, double& t);

  OdeStepper stepper_;
  bool underWay_ = false;  // the first step has succeeded
  double switched_ = 0;
  double toleranceScale_ = 0;
  int worstEquation_ = 0;
};

// Integrates to `tout`; `t` and `y` become the point reached and its values. After `TooManySteps`,
// `TooAccurate`, `LargeError`, `NoSolution` and `NoErrorBound` they tell how far it came, and the
// call may be continued.
[[nodiscard]] OdeEnd ODESOL(OdeSolver& solver, OdeCall call, OdeFunction f, std::span<double> y,
                            double& t, double tout);

// The solution (derivative 0) or its k-th derivative at any t of the last step, k up to the order
// of the next step.
Status OINTDY(const OdeSolver& solver, double t, int derivative, std::span<double> values);

}  // namespace korvelt

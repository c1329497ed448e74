#include "numerics/ode_solver.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double epsilon = std::numeric_limits<double>::epsilon();

bool hasLimit(OdeTask task) {
  return task == OdeTask::ReachWithinLimit || task == OdeTask::OneStepWithinLimit;
}

// The tolerance of one equation, which is the common one unless each has its own.
double toleranceOf(double common, const std::vector<double>& each, int equation) {
  return each.empty() ? common : each[equation];
}

bool legalTolerances(double common, const std::vector<double>& each, int equations) {
  if (each.empty()) return common >= 0;
  return static_cast<int>(each.size()) == equations &&
         std::all_of(each.begin(), each.end(), [](double tolerance) { return tolerance >= 0; });
}

void copyTo(std::span<double> target, std::span<const double> source) {
  std::copy_n(source.begin(), target.size(), target.begin());
}

}  // namespace

OdeEnd ODESOL(OdeSolver& solver, OdeCall call, OdeFunction f, std::span<double> y, double& t,
              double tout) {
  return solver.integrate(call, f, y, t, tout);
}

Status OINTDY(const OdeSolver& solver, double t, int derivative, std::span<double> values) {
  const OdeStepper& stepper = solver.stepper_;
  if (!solver.underWay_ || derivative < 0 || derivative > stepper.order) return Status::Failed;
  const double begin = stepper.t - stepper.usedStep * (1 + 100 * epsilon);
  if (!((t - begin) * (t - stepper.t) <= 0)) return Status::Failed;

  // Horner's scheme on the derivative of the Taylor polynomial.
  const double distance = (t - stepper.t) / stepper.step;
  for (std::size_t i = 0; i < values.size(); ++i) {
    double sum = 0;
    for (int j = stepper.order; j >= derivative; --j) {
      double factor = 1;
      for (int k = j; k > j - derivative; --k) factor *= k;
      sum = sum * distance + factor * stepper.history.column(j)[i];
    }
    values[i] = sum / std::pow(stepper.step, derivative);
  }
  return Status::Ok;
}

OdeReport OdeSolver::report() const {
  const OdeStepper& s = stepper_;
  return {.usedStep = s.usedStep,
          .nextStep = s.step,
          .reached = s.t,
          .switched = switched_,
          .toleranceScale = toleranceScale_,
          .steps = s.steps,
          .functionCalls = s.functionCalls,
          .jacobians = s.jacobians,
          .usedOrder = s.usedOrder,
          .nextOrder = s.order,
          .usedMethod = s.usedMethod,
          .nextMethod = s.method,
          .worstEquation = worstEquation_};
}

OdeEnd OdeSolver::integrate(OdeCall call, OdeFunction f, std::span<double> y, double& t,
                            double tout) {
  if (call == OdeCall::Start) {
    underWay_ = false;
    if (tout == t) return OdeEnd::NothingToDo;
  } else if (!underWay_) {
    return OdeEnd::IllegalInput;
  }
  if (call == OdeCall::Start || call == OdeCall::GoOnWithChanges) {
    if (!takeOptions(call, static_cast<int>(y.size()))) return OdeEnd::IllegalInput;
  }
  if (call == OdeCall::Start) {
    if (const OdeEnd begun = begin(f, y, t, tout); begun != OdeEnd::Done) return begun;
  } else {
    if (!canGoOnTo(tout)) return OdeEnd::IllegalInput;
    if (arrived(false, tout, y, t)) return OdeEnd::Done;
  }

  const int stepsBefore = stepper_.steps;
  for (;;) {
    if (stepper_.steps - stepsBefore >= options.mostSteps)
      return endEarly(OdeEnd::TooManySteps, y, t);
    if (!setWeights()) return endEarly(OdeEnd::NoErrorBound, y, t);
    const double needed = epsilon * VMNORM(stepper_.history.column(0), stepper_.weights);
    if (needed > 0.01) {
      toleranceScale_ = 200 * needed;
      return stepper_.steps == 0 ? OdeEnd::IllegalInput : endEarly(OdeEnd::TooAccurate, y, t);
    }
    const OdeEnd step = stepper_.STODA(f);
    if (step == OdeEnd::Stopped) {
      underWay_ = false;  // the middle of a step can't be taken up again
      return step;
    }
    if (step != OdeEnd::Done) return endEarly(step, y, t);
    underWay_ = true;
    if (stepper_.method != stepper_.usedMethod) {
      switched_ = stepper_.t;
      stepper_.start = OdeStepper::Start::Changes;
    }
    if (arrived(true, tout, y, t)) return OdeEnd::Done;
  }
}

bool OdeSolver::takeOptions(OdeCall call, int equations) {
  const OdeJacobian& jacobian = options.jacobian;
  if (equations < 1) return false;
  if (jacobian.banded && !(jacobian.below >= 0 && jacobian.below < equations &&
                           jacobian.above >= 0 && jacobian.above < equations))
    return false;
  if (options.mostSteps < 1 || !(options.largestStep >= 0) || !(options.smallestStep >= 0) ||
      !legalTolerances(options.relativeTolerance, options.relativeTolerances, equations) ||
      !legalTolerances(options.absoluteTolerance, options.absoluteTolerances, equations))
    return false;
  const int before = static_cast<int>(stepper_.weights.size());
  if (call == OdeCall::Start) {
    if (options.highestAdamsOrder < 1 || options.highestBdfOrder < 1) return false;
    stepper_.highestAdams = std::min(options.highestAdamsOrder, adamsOrders);
    stepper_.highestBdf = std::min(options.highestBdfOrder, bdfOrders);
  } else if (equations > before) {
    return false;
  }
  stepper_.jacobian = jacobian;
  stepper_.smallestStep = options.smallestStep;
  stepper_.largestStepInverse = options.largestStep > 0 ? 1 / options.largestStep : 0;
  if (call == OdeCall::Start) {
    stepper_.reset(equations);
  } else {
    if (equations < before) stepper_.dropEquations(equations);
    stepper_.start = OdeStepper::Start::Changes;
  }
  return true;
}

// Sets up the history for the first step.
OdeEnd OdeSolver::begin(OdeFunction f, std::span<const double> y, double t, double tout) {
  if (!std::isfinite(t) || !std::isfinite(tout)) return OdeEnd::IllegalInput;
  if (hasLimit(options.task) && !((options.limit - tout) * (tout - t) >= 0))
    return OdeEnd::IllegalInput;
  if (options.firstStep * (tout - t) < 0) return OdeEnd::IllegalInput;
  stepper_.t = switched_ = t;
  toleranceScale_ = 0;
  const std::span<double> slope = stepper_.history.column(1);
  if (stepper_.evaluate(f, y, slope) != Status::Ok) return OdeEnd::Stopped;
  copyTo(stepper_.history.column(0), y);
  if (!setWeights()) return OdeEnd::IllegalInput;

  double step = options.firstStep;
  if (step == 0) {
    step = firstStep(y, t, tout);
    if (step == 0) return OdeEnd::IllegalInput;  // tout is too close to t
  } else if (hasLimit(options.task) && (t + step - options.limit) * step > 0) {
    step = options.limit - t;
  }
  step /= std::max(1.0, std::abs(step) * stepper_.largestStepInverse);
  if (!std::isfinite(step)) return OdeEnd::IllegalInput;  // y or its slope isn't finite
  stepper_.step = step;
  DSCAL(step, slope);
  return OdeEnd::Done;
}

// A step that keeps the error of the first order formula at about the tolerance.
double OdeSolver::firstStep(std::span<const double> y, double t, double tout) const {
  const double distance = std::abs(tout - t);
  const double size = std::max(std::abs(t), std::abs(tout));
  if (distance < 2 * epsilon * size) return 0;
  double tolerance =
      options.relativeTolerances.empty()
          ? options.relativeTolerance
          : *std::max_element(options.relativeTolerances.begin(), options.relativeTolerances.end());
  if (tolerance == 0) {
    for (int i = 0; i < static_cast<int>(y.size()); ++i) {
      if (y[i] == 0) continue;
      const double absolute = toleranceOf(options.absoluteTolerance, options.absoluteTolerances, i);
      tolerance = std::max(tolerance, absolute / std::abs(y[i]));
    }
  }
  tolerance = std::clamp(tolerance, 100 * epsilon, 0.001);
  const double slope = VMNORM(stepper_.history.column(1), stepper_.weights);
  const double step = 1 / std::sqrt(1 / (tolerance * size * size) + tolerance * slope * slope);
  return std::copysign(std::min(step, distance), tout - t);
}

// 1 / the allowed error of each equation; false when one of them is 0.
bool OdeSolver::setWeights() {
  const std::span<const double> y = stepper_.history.column(0);
  for (int i = 0; i < static_cast<int>(stepper_.weights.size()); ++i) {
    const double allowed =
        toleranceOf(options.relativeTolerance, options.relativeTolerances, i) * std::abs(y[i]) +
        toleranceOf(options.absoluteTolerance, options.absoluteTolerances, i);
    if (!(allowed > 0)) return false;
    stepper_.weights[i] = 1 / allowed;
  }
  return true;
}

// Can the integration go on from where it stands to `tout`?
bool OdeSolver::canGoOnTo(double tout) const {
  const double step = stepper_.step;
  const double begin = stepper_.t - stepper_.usedStep * (1 + 100 * epsilon);
  const bool behind = !((tout - begin) * step >= 0);
  switch (options.task) {
    case OdeTask::Reach:
    case OdeTask::ReachOrPass:
      return !behind;
    case OdeTask::OneStep:
      return true;
    case OdeTask::ReachWithinLimit:
      return !behind && (options.limit - stepper_.t) * step >= 0 &&
             (options.limit - tout) * step >= 0;
    case OdeTask::OneStepWithinLimit:
      return (options.limit - stepper_.t) * step >= 0;
  }
  return false;
}

// Is the task done? Then `t` and `y` are its result.
bool OdeSolver::arrived(bool afterStep, double tout, std::span<double> y, double& t) {
  const bool reached = (stepper_.t - tout) * stepper_.step >= 0;
  if (reached && (options.task == OdeTask::Reach || options.task == OdeTask::ReachWithinLimit)) {
    t = tout;
    return OINTDY(*this, tout, 0, y) == Status::Ok;
  }
  if (hasLimit(options.task) && atLimit())
    t = options.limit;
  else if ((reached && options.task == OdeTask::ReachOrPass) ||
           (afterStep &&
            (options.task == OdeTask::OneStep || options.task == OdeTask::OneStepWithinLimit)))
    t = stepper_.t;
  else
    return false;
  copyTo(y, stepper_.history.column(0));
  return true;
}

// Has the integration come to the limit? If not, the next step is cut to end there at the latest.
bool OdeSolver::atLimit() {
  double& step = stepper_.step;
  const double size = std::abs(stepper_.t) + std::abs(step);
  if (std::abs(stepper_.t - options.limit) <= 100 * epsilon * size) return true;
  if ((stepper_.t + step * (1 + 4 * epsilon) - options.limit) * step > 0)
    step = (options.limit - stepper_.t) * (1 - 4 * epsilon);
  return false;
}

OdeEnd OdeSolver::endEarly(OdeEnd why, std::span<double> y, double& t) {
  worstEquation_ = 0;
  double largest = 0;
  for (int i = 0; i < static_cast<int>(stepper_.weights.size()); ++i) {
    const double error = std::abs(stepper_.correction[i]) * stepper_.weights[i];
    if (error > largest) {
      largest = error;
      worstEquation_ = i;
    }
  }
  copyTo(y, stepper_.history.column(0));
  t = stepper_.t;
  return why;
}

}  // namespace korvelt

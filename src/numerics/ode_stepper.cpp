#include "numerics/ode_stepper.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "numerics/vectors.h"

namespace korvelt {
namespace {

constexpr double epsilon = std::numeric_limits<double>::epsilon();
constexpr int mostFailures = 10;

}  // namespace

double VMNORM(std::span<const double> values, std::span<const double> weights) {
  double largest = 0;
  for (std::size_t i = 0; i < values.size(); ++i) {
    const double size = std::abs(values[i]) * weights[i];
    if (!(size <= largest)) largest = size;  // a NaN gets through
  }
  return largest;
}

void OdeStepper::reset(int equations) {
  history.reset(equations, adamsOrders + 1);
  for (auto* vector : {&weights, &correction, &y_, &slope_}) vector->assign(equations, 0.0);
  pivots_.assign(equations, 0);
  clearMatrix();  // the stiff method will need this room; a step must not allocate it
  steps = functionCalls = jacobians = 0;
  t = step = usedStep = 0;
  order = 1;
  usedOrder = 0;
  method = OdeMethod::Adams;
  usedMethod = OdeMethod::None;
  start = Start::Problem;
}

void OdeStepper::dropEquations(int equations) {
  const Matrix old = history;
  history.reset(equations, old.columns());
  for (int j = 0; j < old.columns(); ++j)
    std::copy_n(old.column(j).begin(), equations, history.column(j).begin());
  for (auto* vector : {&weights, &correction, &y_, &slope_}) vector->resize(equations);
  pivots_.resize(equations);
}

Status OdeStepper::evaluate(OdeFunction f, std::span<const double> y, std::span<double> slope) {
  ++functionCalls;
  return f(t, y, slope);
}

void OdeStepper::beginProblem() {
  formulas_ = &formulasOf(OdeMethod::Adams);
  order = 1;
  patience_ = 2;
  largestRatio_ = 10000;
  matrixDrift_ = 0;
  previousLeading_ = 1;
  convergenceRate_ = 0.7;
  lastStep_ = step;
  matrixStep_ = 0;
  matrixDue_ = false;
  stepsToMethodTest_ = 20;
  cutForStability_ = false;
  lipschitz_ = latestLipschitz_ = 0;
  takeCoefficients();
}

void OdeStepper::takeChanges() {
  matrixDue_ = method == OdeMethod::Bdf;
  if (patience_ == 1) patience_ = 2;
  if (method != usedMethod) {
    formulas_ = &formulasOf(method);
    patience_ = order + 1;
    takeCoefficients();
  }
}

OdeEnd OdeStepper::STODA(OdeFunction f) {
  if (start == Start::Problem) beginProblem();
  if (start == Start::Changes) takeChanges();
  if (step != lastStep_) {
    // The driver has shortened the step; the history still has the old one.
    const double ratio = step / lastStep_;
    step = lastStep_;
    resizeStep(ratio);
  }

  const double began = t;
  int errorFailures = 0;
  int correctorFailures = 0;
  OdeEnd result = OdeEnd::Done;
  for (;;) {
    predict();
    double error = 0;
    const OdeEnd outcome = correct(f, error);
    if (outcome == OdeEnd::Stopped) return outcome;
    if (outcome == OdeEnd::Done && error <= 1) {
      accept(error);
      break;
    }

    t = began;
    shiftHistory(-1);
    largestRatio_ = 2;
    const bool atMinimum = std::abs(step) <= smallestStep * 1.00001;
    if (outcome == OdeEnd::NoSolution) {
      if (atMinimum || ++correctorFailures == mostFailures) {
        result = OdeEnd::NoSolution;
        break;
      }
      matrixDue_ = method == OdeMethod::Bdf;
      resizeStepAboveMinimum(0.25);
    } else {
      if (atMinimum || ++errorFailures == mostFailures) {
        result = OdeEnd::LargeError;
        break;
      }
      if (recoverFromErrors(f, errorFailures, error) != Status::Ok) return OdeEnd::Stopped;
    }
  }
  lastStep_ = step;
  start = Start::Nothing;
  return result;
}

// After the error test has failed: a smaller step, and from the third failure on a new beginning
// with the first order.
Status OdeStepper::recoverFromErrors(OdeFunction f, int failures, double error) {
  if (failures < 3) {
    double ratio = 1;
    chooseOrder(error, failures, ratio);
    resizeStepAboveMinimum(ratio);
    return Status::Ok;
  }
  step *= std::max(0.1, smallestStep / std::abs(step));
  std::copy(history.column(0).begin(), history.column(0).end(), y_.begin());
  if (evaluate(f, y_, slope_) != Status::Ok) return Status::Failed;
  for (std::size_t i = 0; i < slope_.size(); ++i) history.column(1)[i] = step * slope_[i];
  matrixDue_ = method == OdeMethod::Bdf;
  patience_ = 5;
  if (order != 1) {
    order = 1;
    takeCoefficients();
  }
  return Status::Ok;
}

// The Taylor series of the history, one step on.
void OdeStepper::predict() {
  constexpr double largestDrift = 0.3;
  constexpr int longestUse = 20;
  if (method == OdeMethod::Bdf &&
      (std::abs(matrixDrift_ - 1) > largestDrift || steps >= matrixStep_ + longestUse))
    matrixDue_ = true;
  t += step;
  shiftHistory(1);
  predictedNorm_ = VMNORM(history.column(0), weights);
}

// Adds each column of the history, times `sign`, to the one before it, in the order that makes the
// Taylor series. The columns stand one behind the other, so one loop does them all.
void OdeStepper::shiftHistory(double sign) {
  const std::size_t equations = y_.size();
  const std::span<double> values = history.elements();
  for (std::size_t first = order; first-- > 0;)
    for (std::size_t i = first * equations; i < order * equations; ++i)
      values[i] += sign * values[i + equations];
}

// Solves the implicit equation of the step: `Done` with the local error relative to the one
// allowed, `NoSolution` or `Stopped`.
OdeEnd OdeStepper::correct(OdeFunction f, double& error) {
  const std::span<const double> predicted = history.column(0);
  for (bool matrixIsNew = false;;) {
    std::copy(predicted.begin(), predicted.end(), y_.begin());
    if (evaluate(f, y_, slope_) != Status::Ok) return OdeEnd::Stopped;
    if (matrixDue_) {
      if (const OdeEnd formed = formMatrix(f); formed != OdeEnd::Done) return formed;
      matrixIsNew = true;
    }
    std::fill(correction.begin(), correction.end(), 0.0);
    const OdeEnd outcome = iterate(f, error);
    // By an infinite error the next step would be 0, and every step of 0 succeeds.
    if (outcome == OdeEnd::Done) return std::isfinite(error) ? outcome : OdeEnd::NoSolution;
    if (outcome != OdeEnd::NoSolution || method == OdeMethod::Adams || matrixIsNew) return outcome;
    matrixDue_ = true;  // the same step with a fresh matrix
  }
}

// Improves the correction until it settles. Returns as `correct`.
OdeEnd OdeStepper::iterate(OdeFunction f, double& error) {
  constexpr int mostIterations = 3;
  const double errorTest = formulas_->errorTest[order][1];
  const double tolerance = errorTest * 0.5 / (order + 2);
  double rate = 0, previousSize = 0;
  for (int iteration = 1;; ++iteration) {
    const double size = improveCorrection();
    bool converged = size <= 100 * predictedNorm_ * epsilon;
    if (!converged && (iteration > 1 || method == OdeMethod::Bdf)) {
      if (iteration > 1) {
        const double shrinking = size <= 1024 * previousSize ? size / previousSize : 1024;
        rate = std::max(rate, shrinking);
        convergenceRate_ = std::max(0.2 * convergenceRate_, shrinking);
      }
      if (size * std::min(1.0, 1.5 * convergenceRate_) <= tolerance) {
        converged = true;
        lipschitz_ = std::max(lipschitz_, rate / std::abs(step * coefficients_[0]));
        if (lipschitz_ != 0) latestLipschitz_ = lipschitz_;
      }
    }
    if (converged) {
      error = (iteration == 1 ? size : VMNORM(correction, weights)) / errorTest;
      return OdeEnd::Done;
    }
    const bool grows = iteration > 1 && !(size <= 2 * previousSize);
    if (iteration == mostIterations || grows) return OdeEnd::NoSolution;
    previousSize = size;
    if (evaluate(f, y_, slope_) != Status::Ok) return OdeEnd::Stopped;
  }
}

// One iteration, from the slope at y_ to the next y_. Returns the size of the change.
double OdeStepper::improveCorrection() {
  const std::span<const double> predicted = history.column(0);
  const std::span<const double> predictedSlope = history.column(1);
  const std::size_t equations = y_.size();
  double size = 0;
  if (method == OdeMethod::Adams) {  // functional iteration
    for (std::size_t i = 0; i < equations; ++i) {
      const double next = step * slope_[i] - predictedSlope[i];
      const double change = std::abs(next - correction[i]) * weights[i];
      if (!(change <= size)) size = change;
      correction[i] = next;
    }
  } else {  // Newton's method with an old matrix
    for (std::size_t i = 0; i < equations; ++i)
      y_[i] = step * slope_[i] - (predictedSlope[i] + correction[i]);
    solveCorrector(y_);
    size = VMNORM(y_, weights);
    DAXPY(1, y_, correction);
  }
  const double leading = coefficients_[0];
  for (std::size_t i = 0; i < equations; ++i) y_[i] = predicted[i] + leading * correction[i];
  return size;
}

void OdeStepper::accept(double error) {
  ++steps;
  usedStep = step;
  usedOrder = order;
  usedMethod = method;
  for (int j = 0; j <= order; ++j) DAXPY(coefficients_[j], correction, history.column(j));

  const double errorTest = formulas_->errorTest[order][1];
  double ratio = 1;
  bool resized = --stepsToMethodTest_ < 0 && chooseMethod(error, ratio);
  if (!resized) {
    --patience_;
    if (patience_ == 0) {
      resized = chooseOrder(error, 0, ratio);
      if (!resized) patience_ = 3;
    } else if (patience_ == 1 && order < highestOrder()) {
      // Kept for the next step's look at a higher order.
      std::copy(correction.begin(), correction.end(), history.column(highestOrder()).begin());
    }
  }
  if (resized) {
    resizeStepAboveMinimum(ratio);
    largestRatio_ = 10;
  }
  DSCAL(1 / errorTest, correction);
}

}  // namespace korvelt

// The two families of multistep formulas and the choice between them.
#include <algorithm>
#include <cmath>
#include <limits>

#include "numerics/ode_stepper.h"

namespace korvelt {
namespace {

using Polynomial = std::array<double, adamsOrders + 1>;  // its coefficients, from that of 1

// Multiplies the polynomial of the given degree by (x + shift).
void multiplyByFactor(Polynomial& polynomial, int degree, double shift) {
  polynomial[degree + 1] = 0;
  for (int i = degree + 1; i > 0; --i) polynomial[i] = polynomial[i - 1] + shift * polynomial[i];
  polynomial[0] *= shift;
}

// Adams formulas: the corrector integrates (x + 1)(x + 2)...(x + q - 1) / (q - 1)! from -1 to 0.
OdeFormulas adamsFormulas() {
  OdeFormulas formulas{};
  formulas.coefficients[1] = {1, 1};
  formulas.errorTest[1] = {0, 2, 0};
  formulas.errorTest[2][0] = 1;
  Polynomial polynomial{1};
  double inverseFactorial = 1;  // 1 / (q - 1)!
  for (int q = 2; q <= adamsOrders; ++q) {
    multiplyByFactor(polynomial, q - 2, q - 1);
    const double previous = inverseFactorial;
    inverseFactorial /= q;
    double integral = 0, firstMoment = 0, sign = 1;
    for (int i = 0; i < q; ++i, sign = -sign) {
      integral += sign * polynomial[i] / (i + 1);
      firstMoment += sign * polynomial[i] / (i + 2);
    }
    auto& coefficients = formulas.coefficients[q];
    coefficients[0] = integral * previous;
    coefficients[1] = 1;
    for (int i = 2; i <= q; ++i) coefficients[i] = previous * polynomial[i - 1] / i;
    const double constant = 1 / (inverseFactorial * firstMoment);
    formulas.errorTest[q][1] = constant;
    formulas.errorTest[q - 1][2] = constant;
    if (q < adamsOrders) formulas.errorTest[q + 1][0] = constant * inverseFactorial / (q + 1);
  }
  return formulas;
}

// Backward differentiation formulas: the coefficients of (x + 1)(x + 2)...(x + q), scaled.
OdeFormulas bdfFormulas() {
  OdeFormulas formulas{};
  Polynomial polynomial{1};
  double inverseFactorial = 1;
  for (int q = 1; q <= bdfOrders; ++q) {
    multiplyByFactor(polynomial, q - 1, q);
    auto& coefficients = formulas.coefficients[q];
    for (int i = 0; i <= q; ++i) coefficients[i] = polynomial[i] / polynomial[1];
    coefficients[1] = 1;
    formulas.errorTest[q] = {inverseFactorial, (q + 1) / coefficients[0],
                             (q + 2) / coefficients[0]};
    inverseFactorial /= q;
  }
  return formulas;
}

// step * |df/dy| up to which the Adams formula of each order is stable.
constexpr double stabilityBounds[] = {0,    0.5,  0.575, 0.55,  0.45,  0.35, 0.25,
                                      0.20, 0.15, 0.10,  0.075, 0.050, 0.025};

// The step size ratio that makes an error (relative to the one allowed) just acceptable.
double ratioFor(double error, int order, double caution = 1.2) {
  return 1 / (caution * std::pow(error, 1.0 / (order + 1)) + caution * 1e-6);
}

}  // namespace

const OdeFormulas& OdeStepper::formulasOf(OdeMethod wanted) {
  static const OdeFormulas adams = adamsFormulas();
  static const OdeFormulas bdf = bdfFormulas();
  return wanted == OdeMethod::Bdf ? bdf : adams;
}

// The factor between the highest history column and the error test of a formula.
double OdeStepper::switchFactor(OdeMethod wanted, int q) {
  const OdeFormulas& formulas = formulasOf(wanted);
  return formulas.errorTest[q][1] * formulas.coefficients[q][q];
}

void OdeStepper::takeCoefficients() {
  coefficients_ = formulas_->coefficients[order];
  matrixDrift_ *= coefficients_[0] / previousLeading_;
  previousLeading_ = coefficients_[0];
}

void OdeStepper::setMethod(OdeMethod newMethod, int newOrder) {
  method = newMethod;
  order = newOrder;
  latestLipschitz_ = 0;
  stepsToMethodTest_ = 20;
}

// The error that the last step would have had with the other method.
double OdeStepper::errorWith(OdeMethod other, int otherOrder, double error) const {
  const double highestColumn = order > otherOrder ? VMNORM(history.column(otherOrder + 1), weights)
                                                  : error * switchFactor(method, order);
  return highestColumn / switchFactor(other, otherOrder);
}

// Changes the method when the other one promises more; `ratio` is then the new step size over the
// old one. An Adams step is held back by accuracy and by stability, a BDF step by accuracy alone.
// BDF must allow a step five times as large, because it costs more; Adams one just as large.
bool OdeStepper::chooseMethod(double error, double& ratio) {
  constexpr double advantage = 5;
  constexpr double epsilon = std::numeric_limits<double>::epsilon();
  const auto stableRatio = [&](int q, double jacobianSize, double accurate) {
    const double size = jacobianSize * std::abs(step);
    return std::min(accurate, size * accurate > 1e-5 ? stabilityBounds[q] / size : 2 * accurate);
  };

  if (method == OdeMethod::Adams) {
    if (order > 5) return false;  // a stiff problem would not have come so far
    const int bdfOrder = std::min(order, highestBdf);
    if (error <= 100 * predictedNorm_ * epsilon || lipschitz_ == 0) {
      // Rounding hides the error: go by the stability bound alone.
      if (!cutForStability_) return false;
      ratio = 2;
    } else {
      const double adamsRatio = stableRatio(order, latestLipschitz_, ratioFor(error, order));
      const double bdfRatio = ratioFor(errorWith(OdeMethod::Bdf, bdfOrder, error), bdfOrder);
      if (!(bdfRatio >= advantage * adamsRatio)) return false;
      ratio = bdfRatio;
    }
    setMethod(OdeMethod::Bdf, bdfOrder);
    return true;
  }

  const int adamsOrder = std::min(order, highestAdams);
  const double adamsError = errorWith(OdeMethod::Adams, adamsOrder, error);
  const double adamsRatio =
      stableRatio(adamsOrder, jacobianNorm_, ratioFor(adamsError, adamsOrder));
  if (!(adamsRatio >= ratioFor(error, order))) return false;
  // Would the Adams step drown in rounding?
  const double changed = std::pow(std::max(0.001, adamsRatio), 1.0 / (adamsOrder + 1)) * adamsError;
  if (changed <= 1000 * epsilon * predictedNorm_) return false;
  ratio = adamsRatio;
  setMethod(OdeMethod::Adams, adamsOrder);
  return true;
}

// step * |df/dy|, as far as it is known: what the stability bounds limit.
double OdeStepper::stiffness() const { return std::max(std::abs(step) * latestLipschitz_, 1e-6); }

// The step size ratios that the present order and the two beside it allow.
OdeStepper::OrderRatios OdeStepper::orderRatios(double error, int failures) const {
  const auto allowed = [&](double errorOfOrder, int q, double caution) {
    const double accurate = ratioFor(errorOfOrder, q, caution);
    if (method == OdeMethod::Bdf) return accurate;
    return std::min(accurate, stabilityBounds[q] / stiffness());
  };
  const auto& errorTest = formulas_->errorTest[order];
  OrderRatios ratios;
  ratios.same = allowed(error, order, 1.2);
  if (order > 1) {
    const double size = VMNORM(history.column(order), weights);
    ratios.down = allowed(size / errorTest[0], order - 1, 1.3);
  }
  if (failures == 0 && order < highestOrder()) {
    // The last column keeps the correction of the step before.
    const std::span<const double> before = history.column(highestOrder());
    double size = 0;
    for (std::size_t i = 0; i < correction.size(); ++i)
      size = std::max(size, std::abs(correction[i] - before[i]) * weights[i]);
    ratios.up = allowed(size / errorTest[2], order + 1, 1.4);
  }
  return ratios;
}

// Chooses the order that allows the largest next step, its own or one beside it; `ratio` is the new
// step size over the old one. False when a change isn't worth while.
bool OdeStepper::chooseOrder(double error, int failures, double& ratio) {
  const auto [down, same, up] = orderRatios(error, failures);
  if (method == OdeMethod::Adams) lipschitz_ = 0;
  int newOrder = order;
  if (same < up && up > down) {
    if (up < 1.1) return false;
    newOrder = order + 1;
    ratio = up;
    const std::span<double> column = history.column(newOrder);
    for (std::size_t i = 0; i < column.size(); ++i)
      column[i] = correction[i] * coefficients_[order] / newOrder;
  } else {
    if (same >= up && same >= down) {
      ratio = same;
    } else {
      newOrder = order - 1;
      ratio = failures > 0 ? std::min(down, 1.0) : down;
    }
    const bool atStabilityBound =
        method == OdeMethod::Adams && ratio * stiffness() * 1.00001 >= stabilityBounds[newOrder];
    if (!atStabilityBound && failures == 0 && ratio < 1.1) return false;
    if (failures >= 2) ratio = std::min(ratio, 0.2);
  }
  if (newOrder != order) {
    order = newOrder;
    takeCoefficients();
  }
  return true;
}

// Rescales the history to another step size, within its bounds.
void OdeStepper::resizeStep(double ratio) {
  ratio = std::min(ratio, largestRatio_);
  ratio /= std::max(1.0, std::abs(step) * largestStepInverse * ratio);
  if (method == OdeMethod::Adams) {
    cutForStability_ = false;
    if (ratio * stiffness() * 1.00001 >= stabilityBounds[order]) {
      ratio = stabilityBounds[order] / stiffness();
      cutForStability_ = true;
    }
  }
  double power = 1;
  for (int j = 1; j <= order; ++j) {
    power *= ratio;
    for (double& value : history.column(j)) value *= power;
  }
  step *= ratio;
  matrixDrift_ *= ratio;
  patience_ = order + 1;
}

void OdeStepper::resizeStepAboveMinimum(double ratio) {
  resizeStep(std::max(ratio, smallestStep / std::abs(step)));
}

}  // namespace korvelt

// The linear systems of the stiff method: P = I - step * coefficient * df/dy.
#include <algorithm>
#include <cmath>
#include <limits>

#include "numerics/band_systems.h"
#include "numerics/ode_stepper.h"

namespace korvelt {

int OdeStepper::diagonalsBelow() const {
  return jacobian.banded ? jacobian.below : static_cast<int>(y_.size()) - 1;
}

int OdeStepper::diagonalsAbove() const {
  return jacobian.banded ? jacobian.above : static_cast<int>(y_.size()) - 1;
}

void OdeStepper::clearMatrix() {
  const int equations = static_cast<int>(y_.size());
  matrix_.reset(jacobian.banded ? 2 * jacobian.below + jacobian.above + 1 : equations, equations);
}

double& OdeStepper::matrixElement(int row, int column) {
  const int shift = jacobian.banded ? jacobian.below + jacobian.above - column : 0;
  return matrix_(row + shift, column);
}

// Forms and factorises P at the predicted point. `NoSolution`: it is singular.
OdeEnd OdeStepper::formMatrix(OdeFunction f) {
  const int equations = static_cast<int>(y_.size());
  const double factor = -step * previousLeading_;
  ++jacobians;
  matrixDue_ = false;
  matrixDrift_ = 1;
  matrixStep_ = steps;
  convergenceRate_ = 0.7;

  clearMatrix();
  if (jacobian.derivatives) {
    jacobian.derivatives(t, y_, matrix_);
    for (double& element : matrix_.elements()) element *= factor;
  } else if (differentiate(f, factor) != Status::Ok) {
    return OdeEnd::Stopped;
  }
  jacobianNorm_ = matrixNorm() / std::abs(factor);
  for (int i = 0; i < equations; ++i) matrixElement(i, i) += 1;
  const int singular = jacobian.banded ? DGBFA(matrix_, jacobian.below, jacobian.above, pivots_)
                                       : DGEFA(matrix_, pivots_);
  return singular == 0 ? OdeEnd::Done : OdeEnd::NoSolution;
}

// factor * df/dy by differences. Columns of a band matrix that share no row are done together.
Status OdeStepper::differentiate(OdeFunction f, double factor) {
  constexpr double epsilon = std::numeric_limits<double>::epsilon();
  const int equations = static_cast<int>(y_.size());
  const int below = diagonalsBelow(), above = diagonalsAbove();
  const int apart = below + above + 1;
  double least = 1000 * std::abs(step) * epsilon * equations * VMNORM(slope_, weights);
  if (least == 0) least = 1;
  const std::span<const double> predicted = history.column(0);
  const auto increment = [&](int j) {
    return std::max(std::sqrt(epsilon) * std::abs(predicted[j]), least / weights[j]);
  };

  const std::span<double> shifted = correction;  // not in use yet
  for (int group = 0; group < std::min(apart, equations); ++group) {
    for (int j = group; j < equations; j += apart) y_[j] = predicted[j] + increment(j);
    if (evaluate(f, y_, shifted) != Status::Ok) return Status::Failed;
    for (int j = group; j < equations; j += apart) {
      y_[j] = predicted[j];
      const double scale = factor / increment(j);
      const int last = std::min(j + below, equations - 1);
      for (int i = std::max(j - above, 0); i <= last; ++i)
        matrixElement(i, j) = (shifted[i] - slope_[i]) * scale;
    }
  }
  return Status::Ok;
}

// The norm of the matrix that goes with VMNORM.
double OdeStepper::matrixNorm() {
  const int equations = static_cast<int>(y_.size());
  double largest = 0;
  for (int i = 0; i < equations; ++i) {
    double sum = 0;
    const int last = std::min(i + diagonalsAbove(), equations - 1);
    for (int j = std::max(i - diagonalsBelow(), 0); j <= last; ++j)
      sum += std::abs(matrixElement(i, j)) / weights[j];
    largest = std::max(largest, sum * weights[i]);
  }
  return largest;
}

void OdeStepper::solveCorrector(std::span<double> x) const {
  if (jacobian.banded)
    DGBSL(matrix_, jacobian.below, jacobian.above, pivots_, x);
  else
    DGESL(matrix_, pivots_, x);
}

}  // namespace korvelt

// The inside of the solver of differential equations: one step. Callers use ode_solver.h.
#pragma once

#include <array>
#include <functional>
#include <span>
#include <vector>

#include "base/function_ref.h"
#include "base/status.h"
#include "numerics/matrix.h"

namespace korvelt {

// Gives the slope of y at t. When it fails the integration stops.
using OdeFunction =
    FunctionRef<Status(double t, std::span<const double> y, std::span<double> slope)>;

// How an integration ended, or one step of it.
enum class OdeEnd {
  Done,
  NothingToDo,   // a start with tout = t
  TooManySteps,  // `mostSteps` were not enough
  TooAccurate,   // more accuracy is asked for than the machine has; see the report
  IllegalInput,  // nothing changed
  LargeError,    // the error test failed again and again (a singularity?)
  NoSolution,    // the equations of a step could not be solved (a wrong Jacobian?)
  NoErrorBound,  // the error bound of a component has become 0
  Stopped,       // by the function; t and y are unchanged
};

enum class OdeMethod { None, Adams, Bdf };

// The highest orders that the formulas of the two methods have.
inline constexpr int adamsOrders = 12;
inline constexpr int bdfOrders = 5;

// How the stiff method gets the derivatives df(i)/dy(j).
struct OdeJacobian {
  // A band matrix has `below` diagonals under the main one and `above` over it.
  bool banded = false;
  int below = 0;
  int above = 0;

  // Without this function differences of f are taken. It fills a matrix of zeros: element (i, j) of
  // a full matrix, (i - j + below + above, j) of a band matrix.
  std::function<void(double t, std::span<const double> y, Matrix& derivatives)> derivatives = {};
};

// The largest |values[i]| * weights[i].
double VMNORM(std::span<const double> values, std::span<const double> weights);

// The multistep formulas of one method, by order (from 1).
struct OdeFormulas {
  // The corrector adds coefficients[q][j] * correction to history column j.
  std::array<std::array<double, adamsOrders + 1>, adamsOrders + 1> coefficients;
  // |correction| / errorTest is the local error of the orders q - 1, q and q + 1.
  std::array<std::array<double, 3>, adamsOrders + 1> errorTest;
};

class OdeStepper {
 public:
  // What has happened since the last step.
  enum class Start { Problem, Changes, Nothing };

  // Makes room for a new problem.
  void reset(int equations);
  void dropEquations(int equations);

  // Takes one step: `Done`, `Stopped`, or `LargeError` or `NoSolution` at the smallest step or for
  // the tenth time. After these two the history stands at the end of the last good step.
  [[nodiscard]] OdeEnd STODA(OdeFunction f);

  Status evaluate(OdeFunction f, std::span<const double> y, std::span<double> slope);
  int highestOrder() const { return method == OdeMethod::Bdf ? highestBdf : highestAdams; }

  // Set by the driver.
  Start start = Start::Problem;
  OdeJacobian jacobian;
  double smallestStep = 0;
  double largestStepInverse = 0;  // 0: no bound
  int highestAdams = adamsOrders;
  int highestBdf = bdfOrders;

  // Where the integration stands. Column j of the history holds step^j / j! times the j-th
  // derivative of the solution at t, for j up to the order.
  double t = 0;
  double step = 0;      // to be tried next
  double usedStep = 0;  // of the last good step
  int order = 1;
  int usedOrder = 0;
  OdeMethod method = OdeMethod::Adams;
  OdeMethod usedMethod = OdeMethod::None;
  Matrix history;
  std::vector<double> weights;     // 1 / the error allowed
  std::vector<double> correction;  // after a step its estimated local error
  int steps = 0;
  int functionCalls = 0;
  int jacobians = 0;

 private:
  struct OrderRatios {
    double down = 0, same = 0, up = 0;  // 0: this order can't be taken
  };

  static const OdeFormulas& formulasOf(OdeMethod method);
  static double switchFactor(OdeMethod method, int order);

  void beginProblem();
  void takeChanges();
  void takeCoefficients();
  void resizeStep(double ratio);
  void resizeStepAboveMinimum(double ratio);
  void predict();
  void shiftHistory(double sign);
  OdeEnd correct(OdeFunction f, double& error);
  OdeEnd iterate(OdeFunction f, double& error);
  double improveCorrection();
  OdeEnd formMatrix(OdeFunction f);
  Status differentiate(OdeFunction f, double factor);
  void clearMatrix();
  int diagonalsBelow() const;
  int diagonalsAbove() const;
  double& matrixElement(int row, int column);
  double matrixNorm();
  void solveCorrector(std::span<double> x) const;
  Status recoverFromErrors(OdeFunction f, int failures, double error);
  void accept(double error);
  double errorWith(OdeMethod other, int otherOrder, double error) const;
  bool chooseMethod(double error, double& ratio);
  double stiffness() const;
  OrderRatios orderRatios(double error, int failures) const;
  bool chooseOrder(double error, int failures, double& ratio);
  void setMethod(OdeMethod newMethod, int newOrder);

  const OdeFormulas* formulas_ = nullptr;
  std::array<double, adamsOrders + 1> coefficients_{};  // of the current order
  double previousLeading_ = 1;                          // the leading coefficient of the last set
  double lastStep_ = 0;                                 // at the end of the last call
  double largestRatio_ = 0;                             // of the next change of the step size
  int patience_ = 0;  // steps before the next change of size or order
  int stepsToMethodTest_ = 0;

  double predictedNorm_ = 0;
  double convergenceRate_ = 0;
  double lipschitz_ = 0;        // estimated in this step
  double latestLipschitz_ = 0;  // the last one that was not 0
  bool cutForStability_ = false;

  Matrix matrix_;  // I - step * coefficient * df/dy, factorised
  std::vector<int> pivots_;
  bool matrixDue_ = false;
  int matrixStep_ = 0;      // the number of steps when it was formed
  double matrixDrift_ = 0;  // step * coefficient, relative to its value then
  double jacobianNorm_ = 0;

  std::vector<double> y_;
  std::vector<double> slope_;
};

}  // namespace korvelt

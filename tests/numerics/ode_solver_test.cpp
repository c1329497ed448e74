#include "numerics/ode_solver.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <limits>

#include "numerics/band_systems.h"

using namespace korvelt;

namespace {

using Values = std::span<const double>;
using Slope = std::span<double>;

Status rotation(double, Values y, Slope slope) {
  slope[0] = y[1];
  slope[1] = -y[0];
  return Status::Ok;
}

Status stiff(double, Values y, Slope slope) {
  slope[0] = 998 * y[0] + 1998 * y[1];
  slope[1] = -999 * y[0] - 1999 * y[1];
  return Status::Ok;
}

OdeSolver solverForLifeTimes(double limit) {
  OdeSolver solver;
  solver.options.task = OdeTask::ReachWithinLimit;
  solver.options.limit = limit;
  solver.options.mostSteps = 5000;
  return solver;
}

}  // namespace

TEST(OdeSolver, NonStiffStiffAndCrackLike) {
  OdeSolver solver = solverForLifeTimes(10);
  std::array<double, 2> y = {0, 1};
  double t = 0;
  ASSERT_EQ(ODESOL(solver, OdeCall::Start, rotation, y, t, 10), OdeEnd::Done);
  EXPECT_EQ(t, 10);
  EXPECT_NEAR(y[0], -0.544021110889, 1e-7);
  EXPECT_NEAR(y[1], -0.839071529076, 1e-7);
  EXPECT_EQ(solver.report().usedMethod, OdeMethod::Adams);

  solver.options.limit = 5;
  y = {1, 0};
  t = 0;
  ASSERT_EQ(ODESOL(solver, OdeCall::Start, stiff, y, t, 5), OdeEnd::Done);
  EXPECT_NEAR(y[0], 0.0134758939982, 1e-7);
  EXPECT_NEAR(y[1], -0.00673794699909, 1e-7);
  const OdeReport report = solver.report();
  EXPECT_EQ(report.usedMethod, OdeMethod::Bdf);
  EXPECT_LT(report.steps, 350);
  EXPECT_NEAR(report.switched, 0.026, 0.001);

  solver.options.limit = 12;
  y = {0, 2};
  t = 1;
  const auto crack = [](double a, Values c, Slope slope) {
    slope[0] = 1 / (1e-3 * std::pow(3.14159265358979 * a, 1.5));
    slope[1] = c[1] / a;
    return Status::Ok;
  };
  ASSERT_EQ(ODESOL(solver, OdeCall::Start, crack, y, t, 10), OdeEnd::Done);
  EXPECT_NEAR(y[0], 245.59337538, 1e-5);
  EXPECT_NEAR(y[1], 20, 1e-7);
}

TEST(OdeSolver, NothingToDoAndIllegalInputNeverEndAnything) {
  OdeSolver solver = solverForLifeTimes(10);
  std::array<double, 2> y = {0, 1};
  double t = 3;
  for (int i = 0; i < 100; ++i) {
    ASSERT_EQ(ODESOL(solver, OdeCall::Start, rotation, y, t, 3), OdeEnd::NothingToDo);
    ASSERT_EQ(ODESOL(solver, OdeCall::GoOn, rotation, y, t, 4), OdeEnd::IllegalInput);
    ASSERT_EQ(ODESOL(solver, OdeCall::Start, rotation, y, t, 11),
              OdeEnd::IllegalInput);  // behind the limit
  }
  EXPECT_EQ(y, (std::array<double, 2>{0, 1}));
  EXPECT_EQ(ODESOL(solver, OdeCall::Start, rotation, y, t, 4), OdeEnd::Done);
}

TEST(OdeSolver, TheFunctionCanStop) {
  OdeSolver solver;
  std::array<double, 2> y = {0, 1};
  double t = 0;
  for (const double stopAt : {0.0, 0.5}) {
    const auto f = [&](double time, Values values, Slope slope) {
      return time >= stopAt ? Status::Failed : rotation(time, values, slope);
    };
    EXPECT_EQ(ODESOL(solver, OdeCall::Start, f, y, t, 2), OdeEnd::Stopped);
    EXPECT_EQ(ODESOL(solver, OdeCall::GoOn, f, y, t, 2), OdeEnd::IllegalInput);
    EXPECT_EQ(t, 0);
    EXPECT_EQ(y, (std::array<double, 2>{0, 1}));
  }
}

// Singularities, NaN and hopeless demands end with a failure, not with a wrong success or a loop.
TEST(OdeSolver, HopelessProblems) {
  const auto explosion = [](double, Values y, Slope slope) {
    slope[0] = y[0] * y[0];
    return Status::Ok;
  };
  const auto broken = [](double t, Values, Slope slope) {
    slope[0] = t > 0.5 ? std::nan("") : 1;
    return Status::Ok;
  };
  const auto brokenFromTheStart = [](double, Values, Slope slope) {
    slope[0] = std::numeric_limits<double>::infinity();
    return Status::Ok;
  };
  const auto jump = [](double t, Values, Slope slope) {
    slope[0] = t > 0.5 ? 1e300 : 1;
    return Status::Ok;
  };
  for (OdeFunction f : {OdeFunction(explosion), OdeFunction(broken),
                        OdeFunction(brokenFromTheStart), OdeFunction(jump)}) {
    OdeSolver solver;
    solver.options.task = OdeTask::ReachOrPass;
    std::array<double, 1> y = {1};
    double t = 0;
    EXPECT_NE(ODESOL(solver, OdeCall::Start, f, y, t, 2), OdeEnd::Done);
  }
  OdeSolver solver;
  std::array<double, 2> y = {0, 1};
  double t = 0;
  solver.options.relativeTolerance = solver.options.absoluteTolerance = 1e-18;
  EXPECT_EQ(ODESOL(solver, OdeCall::Start, rotation, y, t, 1), OdeEnd::IllegalInput);
  EXPECT_GT(solver.report().toleranceScale, 1);
  solver.options.absoluteTolerance = 0;  // y[0] has no error bound then
  solver.options.relativeTolerance = 1e-6;
  EXPECT_EQ(ODESOL(solver, OdeCall::Start, rotation, y, t, 1), OdeEnd::IllegalInput);
}

TEST(OdeSolver, GoesOnAfterTooManySteps) {
  OdeSolver solver;
  solver.options.mostSteps = 20;
  std::array<double, 2> y = {0, 1};
  double t = 0;
  OdeEnd end = ODESOL(solver, OdeCall::Start, rotation, y, t, 10);
  EXPECT_EQ(end, OdeEnd::TooManySteps);
  EXPECT_NEAR(y[0], std::sin(t), 1e-8);
  int calls = 1;
  for (; end == OdeEnd::TooManySteps && calls < 100; ++calls)
    end = ODESOL(solver, OdeCall::GoOn, rotation, y, t, 10);
  EXPECT_EQ(end, OdeEnd::Done);
  EXPECT_NEAR(y[0], std::sin(10), 1e-7);
}

TEST(OdeSolver, EveryTask) {
  OdeSolver solver;
  std::array<double, 2> y = {0, 1};
  double t = 0;
  solver.options.task = OdeTask::OneStep;
  ASSERT_EQ(ODESOL(solver, OdeCall::Start, rotation, y, t, 1), OdeEnd::Done);
  EXPECT_GT(t, 0);
  EXPECT_EQ(solver.report().steps, 1);

  solver.options.task = OdeTask::ReachOrPass;
  ASSERT_EQ(ODESOL(solver, OdeCall::GoOn, rotation, y, t, 1), OdeEnd::Done);
  EXPECT_GT(t, 1);
  EXPECT_NEAR(y[0], std::sin(t), 1e-8);

  std::array<double, 2> derivative{};
  const double middle = t - solver.report().usedStep / 2;
  ASSERT_EQ(OINTDY(solver, middle, 1, derivative), Status::Ok);
  EXPECT_NEAR(derivative[0], std::cos(middle), 1e-7);
  EXPECT_EQ(OINTDY(solver, t + 1, 0, derivative), Status::Failed);
  EXPECT_EQ(OINTDY(solver, t, 99, derivative), Status::Failed);

  solver.options.task = OdeTask::OneStepWithinLimit;
  solver.options.limit = 1.5;
  for (int i = 0; i < 1000 && t != 1.5; ++i) {
    ASSERT_EQ(ODESOL(solver, OdeCall::GoOn, rotation, y, t, 9), OdeEnd::Done);
    ASSERT_LE(t, 1.5);
  }
  EXPECT_EQ(t, 1.5);

  solver.options.task = OdeTask::Reach;
  ASSERT_EQ(ODESOL(solver, OdeCall::GoOn, rotation, y, t, 2), OdeEnd::Done);
  EXPECT_EQ(t, 2);
  EXPECT_NEAR(y[1], std::cos(2), 1e-8);
  ASSERT_EQ(ODESOL(solver, OdeCall::Start, rotation, y, t, 0), OdeEnd::Done);  // and back
  EXPECT_NEAR(y[0], 0, 1e-7);
}

// Heat flow in a rod: the Jacobian is tridiagonal. All four ways to get it must agree.
TEST(OdeSolver, EveryKindOfJacobian) {
  constexpr int points = 12;
  const auto heat = [](double, Values y, Slope slope) {
    for (std::size_t i = 0; i < y.size(); ++i)
      slope[i] = 500 * ((i > 0 ? y[i - 1] : 0) - 2 * y[i] + (i + 1 < y.size() ? y[i + 1] : 1));
    return Status::Ok;
  };
  const auto derivatives = [](int shift) {  // row of the diagonal element of a band column
    return [shift](double, Values, Matrix& matrix) {
      for (int j = 0; j < matrix.columns(); ++j) {
        for (int i = std::max(j - 1, 0); i <= std::min(j + 1, matrix.columns() - 1); ++i) {
          matrix(shift < 0 ? i : i - j + shift, j) = i == j ? -1000 : 500;
        }
      }
    };
  };
  const OdeJacobian kinds[] = {
      {},
      {.derivatives = derivatives(-1)},
      {.banded = true, .below = 1, .above = 1},
      {.banded = true, .below = 1, .above = 1, .derivatives = derivatives(2)}};
  for (const OdeJacobian& kind : kinds) {
    OdeSolver solver;
    solver.options.jacobian = kind;
    solver.options.relativeTolerance = solver.options.absoluteTolerance = 1e-8;
    solver.options.mostSteps = 1000;
    std::vector<double> y(points);
    double t = 0;
    ASSERT_EQ(ODESOL(solver, OdeCall::Start, heat, y, t, 3), OdeEnd::Done);
    EXPECT_EQ(solver.report().usedMethod, OdeMethod::Bdf);
    for (int i = 0; i < points; ++i) EXPECT_NEAR(y[i], (i + 1.0) / (points + 1), 1e-6);

    // The first half alone, with one looser tolerance each.
    solver.options.absoluteTolerances.assign(points / 2, 1e-6);
    y.resize(points / 2);
    ASSERT_EQ(ODESOL(solver, OdeCall::GoOnWithChanges, heat, y, t, 9), OdeEnd::Done);
    EXPECT_NEAR(y[0], 1.0 / (points / 2 + 1), 1e-4);
  }
}

TEST(BandSystems, SolveLikeFullOnes) {
  constexpr int order = 7;
  for (const auto& [below, above] : {std::pair{2, 1}, {0, 2}, {1, 0}, {3, 3}}) {
    Matrix full(order, order), band(2 * below + above + 1, order);
    for (int j = 0; j < order; ++j)
      for (int i = std::max(j - above, 0); i <= std::min(j + below, order - 1); ++i)
        full(i, j) = band(i - j + below + above, j) = i == j ? 0.1 : std::sin(3 * i + 5 * j);
    std::vector<int> pivots(order), bandPivots(order);
    ASSERT_EQ(DGEFA(full, pivots), 0);
    ASSERT_EQ(DGBFA(band, below, above, bandPivots), 0);
    for (System system : {System::Plain, System::Transposed}) {
      std::vector<double> x = {1, 2, 3, 4, 5, 6, 7}, y = x;
      DGESL(full, pivots, x, system);
      DGBSL(band, below, above, bandPivots, y, system);
      for (int i = 0; i < order; ++i) EXPECT_NEAR(x[i], y[i], 1e-10 * (1 + std::abs(x[i])));
    }
  }
  Matrix singular(4, 3, 1.0);
  singular(2, 1) = singular(1, 1) = singular(3, 1) = 0;
  std::vector<int> pivots(3);
  EXPECT_EQ(DGBFA(singular, 1, 1, pivots), 2);
}

#include "numerics/quadratic_program.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

#include "numerics/constants.h"
#include "numerics/linear_systems.h"
#include "numerics/matrix_products.h"
#include "numerics/vectors.h"

using namespace korvelt;

// The projection of (1, 2, 3) on x(1) = 0, x(3) = 1.
TEST(QuadraticProgram, EqualitiesAlone) {
  const QuadraticProgram program{
      Matrix::identity(3), {-1, -2, -3}, {{1, 0}, {0, 0}, {0, 1}}, {0, 1}, 2};
  QuadraticSolution solution;
  ASSERT_GE(QpSolve(program, solution), 1);
  EXPECT_EQ(solution.x, (std::vector<double>{0, 2, 1}));
  EXPECT_EQ(solution.active, (std::vector<int>{0, 1}));
  EXPECT_EQ(solution.increases, 0);
}

TEST(QuadraticProgram, SingularHessianAndImpossibleConstraints) {
  QuadraticSolution solution;
  // x(2) doesn't matter to the function; it goes to its bound.
  QuadraticProgram program{{{1, 0}, {0, 0}}, {-1, 0}, {{0}, {1}}, {3}, 0};
  ASSERT_GE(QpSolve(program, solution), 1);
  EXPECT_NEAR(solution.x[0], 1, 1e-9);
  EXPECT_NEAR(solution.x[1], 3, 1e-9);
  EXPECT_GT(solution.addedDiagonal, 0);
  EXPECT_GE(solution.increases, 1);

  program.constraints = {{1, 0}, {0, 0}};
  program.bounds = {0, 1};
  EXPECT_EQ(QpSolve(program, solution), -2);  // 0 >= 1
  program.bounds = {0, -1};
  EXPECT_GE(QpSolve(program, solution), 1);
  program.constraints = {{1, -1}, {0, 0}};
  program.bounds = {2, -1};  // 2 <= x(1) <= 1
  EXPECT_LT(QpSolve(program, solution), 0);
  program.hessian(0, 0) = std::nan("");
  EXPECT_EQ(QpSolve(program, solution), 0);
}

struct BoundedCase {
  const char* name;
  QuadraticProgram program;
  std::vector<double> x;
  std::vector<int> active;
  std::vector<double> multipliers;
};

TEST(QuadraticProgram, BoundsAndMultipliers) {
  const BoundedCase cases[] = {
      {"three inequalities, one active",
       {.hessian = {{2, 0}, {0, 2}},
        .gradient = {-2, -5},
        .constraints = {{1, -1, -1}, {-2, -2, 2}},
        .bounds = {-2, -6, -2},
        .lower = {0, 0},
        .upper = {infinity, infinity}},
       {1.4, 1.7},
       {0},
       {0.8}},
      {"inactive bounds",
       {.hessian = {{4, -2}, {-2, 4}},
        .gradient = {6, 0},
        .constraints = {{1}, {1}},
        .bounds = {2},
        .lower = {0, 0},
        .upper = {infinity, infinity}},
       {0.5, 1.5},
       {0},
       {5}},
      {"only bounds: the minimum is cut off at the box",
       {.hessian = {{1, 0, 0}, {0, 2, 0}, {0, 0, 1}},
        .gradient = {-2, 6, 1},
        .constraints = Matrix(3, 0),
        .lower = {-10, -1, -10},
        .upper = {1, 10, 10}},
       {1, -1, -1},
       {1, 3},
       {4, 1}},
      {"a fixed variable and a given factor",
       {.hessian = {{2, 1}, {0, 1}},  // G = (4 2; 2 2)
        .gradient = {0, 0},
        .constraints = Matrix(2, 0),
        .lower = {3, -9},
        .upper = {3, 9},
        .isFactored = true},
       {3, -3},
       {0},
       {6}},
  };
  QuadraticSolver solver;
  QuadraticSolution solution;
  for (const BoundedCase& c : cases) {
    SCOPED_TRACE(c.name);
    ASSERT_GE(solver.solve(c.program, solution), 1);
    ASSERT_EQ(solution.active.size(), c.active.size());
    for (std::size_t i = 0; i < c.x.size(); ++i) EXPECT_NEAR(solution.x[i], c.x[i], 1e-14);
    for (std::size_t k = 0; k < c.active.size(); ++k) {
      const auto place = std::find(solution.active.begin(), solution.active.end(), c.active[k]);
      ASSERT_NE(place, solution.active.end());
      EXPECT_NEAR(solution.multipliers[place - solution.active.begin()], c.multipliers[k], 1e-14);
    }
  }
}

// Two equal surfaces whose values differ by a rounding error contradict one another, unless the
// caller knows better.
TEST(QuadraticProgram, ToleranceForgivesContradictions) {
  QuadraticProgram program{.hessian = Matrix::identity(2),
                           .gradient = {0, 0},
                           .constraints = {{1, 1}, {1, 1}},
                           .bounds = {1e-17, 1.3e-17},
                           .equalities = 2};
  QuadraticSolution solution;
  EXPECT_EQ(QpSolve(program, solution), -2);
  program.tolerance = 1e-16;
  EXPECT_GE(QpSolve(program, solution), 1);
}

// Random problems with a known feasible point, some with repeated and redundant constraints: the
// solution must meet the constraints and the conditions of Karush, Kuhn and Tucker.
TEST(QuadraticProgram, SolutionsAreOptimal) {
  std::mt19937 generator(5);
  std::normal_distribution<double> normal;
  QuadraticSolver solver;
  QuadraticSolution solution;
  for (int round = 0; round < 400; ++round) {
    const int n = 1 + static_cast<int>(generator() % 12);
    const int count = static_cast<int>(generator() % (3 * n));
    const int equalities = std::min(count, static_cast<int>(generator() % n));
    QuadraticProgram program;
    Matrix root(n, n);
    for (double& value : root.elements()) value = normal(generator);
    FKMMTA(root, root, program.hessian);
    program.gradient.resize(n);
    for (double& value : program.gradient) value = 10 * normal(generator);
    std::vector<double> feasible(n);
    for (double& value : feasible) value = normal(generator);
    program.constraints = Matrix(n, count);
    program.bounds.resize(count);
    program.equalities = equalities;
    for (int c = 0; c < count; ++c) {
      const std::span<double> a = program.constraints.column(c);
      for (double& value : a) value = static_cast<double>(static_cast<int>(generator() % 5) - 2);
      if (c > 0 && generator() % 4 == 0) {
        const auto other = program.constraints.column(c - 1);
        std::copy(other.begin(), other.end(), a.begin());
      }
      program.bounds[c] = DDOT(a, feasible);
      if (c >= equalities && generator() % 3 != 0) program.bounds[c] -= std::abs(normal(generator));
    }
    if (round % 2 == 0) {
      for (int i = 0; i < n; ++i) {
        program.lower.push_back(
            generator() % 3 == 0 ? -infinity : feasible[i] - normal(generator) * normal(generator));
        program.upper.push_back(feasible[i] + std::abs(normal(generator)));
        program.lower[i] = std::min(program.lower[i], feasible[i]);
      }
    }
    ASSERT_GE(solver.solve(program, solution), 1) << round;

    const double size = 1 + DNRM2(solution.x);
    for (int c = 0; c < count; ++c) {
      const double value = DDOT(program.constraints.column(c), solution.x) - program.bounds[c];
      EXPECT_GT(value, -1e-11 * size) << round;
      EXPECT_LT(c < equalities ? value : 0, 1e-11 * size) << round;
    }
    std::vector<double> slope = program.gradient;
    FKYPMX(slope, program.hessian, solution.x);
    for (std::size_t k = 0; k < solution.active.size(); ++k) {
      const int c = solution.active[k];
      const double multiplier = solution.multipliers[k];
      if (c < count) {
        DAXPY(-multiplier, program.constraints.column(c), slope);
      } else if (c < count + n) {
        EXPECT_EQ(solution.x[c - count], program.lower[c - count]) << round;
        slope[c - count] -= multiplier;
      } else {
        EXPECT_EQ(solution.x[c - count - n], program.upper[c - count - n]) << round;
        slope[c - count - n] += multiplier;
      }
      EXPECT_GE(c < equalities ? 0 : multiplier, 0) << round;
    }
    EXPECT_LT(DNRM2(slope), 1e-7 * size) << round;
  }
}

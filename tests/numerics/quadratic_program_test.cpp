#include "numerics/quadratic_program.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "numerics/linear_systems.h"
#include "numerics/matrix_products.h"
#include "numerics/vectors.h"

using namespace korvelt;

// The projection of (1, 2, 3) on x(1) = 0, x(3) = 1.
TEST(QuadraticProgram, equalitiesAlone) {
  const QuadraticProgram program{
      Matrix::identity(3), {-1, -2, -3}, {{1, 0}, {0, 0}, {0, 1}}, {0, 1}, 2};
  QuadraticSolution solution;
  ASSERT_GE(QpSolve(program, solution), 1);
  EXPECT_EQ(solution.x, (std::vector<double>{0, 2, 1}));
  EXPECT_EQ(solution.active, (std::vector<int>{0, 1}));
  EXPECT_EQ(solution.increases, 0);
}

TEST(QuadraticProgram, singularHessianAndImpossibleConstraints) {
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

// Random problems with a known feasible point, some with repeated and redundant constraints: the
// solution must meet the constraints and the conditions of Karush, Kuhn and Tucker.
TEST(QuadraticProgram, solutionsAreOptimal) {
  std::mt19937 generator(5);
  std::normal_distribution<double> normal;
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
    QuadraticSolution solution;
    ASSERT_GE(QpSolve(program, solution), 1) << round;

    const double size = 1 + DNRM2(solution.x);
    for (int c = 0; c < count; ++c) {
      const double value = DDOT(program.constraints.column(c), solution.x) - program.bounds[c];
      EXPECT_GT(value, -1e-11 * size) << round;
      EXPECT_LT(c < equalities ? value : 0, 1e-11 * size) << round;
    }
    // Multipliers by least squares on the active gradients; the rest of the slope must vanish.
    std::vector<double> slope = program.gradient;
    FKYPMX(slope, program.hessian, solution.x);
    const int held = static_cast<int>(solution.active.size());
    Matrix active(n, held), normalMatrix;
    for (int k = 0; k < held; ++k) {
      const auto a = program.constraints.column(solution.active[k]);
      std::copy(a.begin(), a.end(), active.column(k).begin());
    }
    std::vector<double> multipliers(held);
    FKYPTX(multipliers, active, slope);
    FKMMTA(active, active, normalMatrix);
    ASSERT_EQ(DPOFA(normalMatrix), 0);
    DPOSL(normalMatrix, multipliers);
    FKYMMX(slope, active, multipliers);
    EXPECT_LT(DNRM2(slope), 1e-7 * size) << round;
    for (int k = 0; k < held; ++k) {
      EXPECT_GT(solution.active[k] < equalities ? 0 : multipliers[k], -1e-7 * size) << round;
    }
  }
}

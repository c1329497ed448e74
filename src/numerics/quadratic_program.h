// Quadratic programs: minimises x'Gx / 2 + g'x subject to linear equalities and inequalities and to
// bounds of the variables.
//
//   QuadraticProgram program{.hessian = {{2, 0}, {0, 2}}, .gradient = {-2, -5}};
//   program.lower = {0, 0};
//   QuadraticSolution solution;
//   if (QpSolve(program, solution) <= 0) return noSolution;
//
// Who solves many programs one after another keeps a `QuadraticSolver`: it reuses its memory.
#pragma once

#include <memory>
#include <vector>

#include "numerics/matrix.h"

namespace korvelt {

struct QuadraticProgram {
  Matrix hessian;                // G, symmetric
  std::vector<double> gradient;  // g
  // Column j of the constraints is a_j. The first ones demand a_j'x = bounds[j], the others
  // a_j'x >= bounds[j].
  Matrix constraints = {};
  std::vector<double> bounds = {};
  int equalities = 0;
  // Bounds of the variables, infinite where there is none; both empty when no variable has one.
  std::vector<double> lower = {}, upper = {};
  // `hessian` holds an upper triangular R, zeros below it, and G is R'R.
  bool isFactored = false;
  // Constraints that contradict the others by no more than this distance count as met. Who knows
  // the rounding errors in `bounds` says so here.
  double tolerance = 0;
};

struct QuadraticSolution {
  std::vector<double> x;
  // What holds x where it is, from 0: constraint k; with m constraints and n variables, m + i is
  // the lower and m + n + i the upper bound of variable i.
  std::vector<int> active;
  // Gx + g is the sum of the active gradients times these (the gradient of an upper bound is -1).
  // Those of inequalities and bounds are never negative.
  std::vector<double> multipliers;
  // What was added to the diagonal of G, because without it there was no unique solution, and how
  // often it had to be increased.
  double addedDiagonal = 0;
  int increases = 0;
};

class QuadraticSolver {
 public:
  QuadraticSolver();
  QuadraticSolver(QuadraticSolver&&) noexcept;
  QuadraticSolver& operator=(QuadraticSolver&&) noexcept;
  ~QuadraticSolver();

  // Returns the number of iterations (1 or more) when x solves the problem, 0 when rounding errors
  // or numbers that are none prevented that, -k when the k-th constraint (from 1, bounds numbered
  // as in `active`) cannot be met together with the others.
  [[nodiscard]] int solve(const QuadraticProgram& program, QuadraticSolution& solution);

 private:
  class Method;
  std::unique_ptr<Method> method_;
};

// The same for a single program.
[[nodiscard]] int QpSolve(const QuadraticProgram& program, QuadraticSolution& solution);

}  // namespace korvelt

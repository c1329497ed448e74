// Quadratic programs: minimises x'Gx / 2 + g'x subject to linear equalities and inequalities.
#pragma once

#include <vector>

#include "numerics/matrix.h"

namespace korvelt {

struct QuadraticProgram {
  Matrix hessian;                // G, symmetric
  std::vector<double> gradient;  // g
  // Column j of the constraints is a_j. The first ones demand a_j'x = bounds[j], the others
  // a_j'x >= bounds[j].
  Matrix constraints;
  std::vector<double> bounds;
  int equalities = 0;
};

struct QuadraticSolution {
  std::vector<double> x;
  std::vector<int> active;  // constraints, from 0, that hold x where it is
  // What was added to the diagonal of G, because without it there was no unique solution, and how
  // often it had to be increased.
  double addedDiagonal = 0;
  int increases = 0;
};

// Returns the number of iterations (1 or more) when x solves the problem, 0 when rounding errors
// prevented that, -k when the k-th constraint (from 1) cannot be met together with the others.
[[nodiscard]] int QpSolve(const QuadraticProgram& program, QuadraticSolution& solution);

}  // namespace korvelt

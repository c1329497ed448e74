// What a line search wants to make smaller: the objective together with the violation of the
// constraints and bounds.
//
// Multipliers v and penalties r stand in the order of ScaledProblem: constraints, lower, upper
// bounds. The slopes hold the derivatives by x and then those by v.
#pragma once

#include <span>

#include "engine/optim/scaled_problem.h"

namespace korvelt {

// The augmented Lagrangian: the objective plus (r c / 2 - v) c for every constraint and every
// distance c from a bound that counts: an equality, or one with c <= v / r. The others are constant
// in x; whether their v^2 / 2r is added or subtracted is `Idle`. Subtracted, the function is
// smooth.
enum class IdleTerms { Added = 1, Subtracted = -1 };

struct MeritPoint {
  const ScaledProblem& problem;  // with the values at x
  std::span<const double> x, multipliers, penalties;
};

double augmentedLagrangian(const MeritPoint& at, IdleTerms idle);
void augmentedLagrangianSlopes(const MeritPoint& at, IdleTerms idle, std::span<double> slopes);

// The exact penalty function: the objective plus r times every violation of a constraint.
double exactPenalty(const MeritPoint& at);
void exactPenaltySlopes(const MeritPoint& at, std::span<double> slopes);

}  // namespace korvelt

// What a line search wants to make smaller: the objective together with the violation of the
// constraints and bounds.
//
// Multipliers v and penalties r stand in the order of ScaledProblem: constraints, lower, upper
// bounds. The slopes hold the derivatives by x and then those by v.
#pragma once

#include <span>

#include "engine/optim/scaled_problem.h"

namespace korvelt {

// The augmented Lagrangian: the objective plus (r c / 2 - v) c for every constraint value and every
// distance from a bound c that counts: that of an equality, or one with c <= v / r. Each of the
// others gives v^2 / 2r, which does not depend on x. With these subtracted the function is smooth;
// the SQPAL iteration adds them.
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

// The probability of the half spaces behind planes, or what several cut sets have in common.
#pragma once

#include "engine/system/cut_set.h"
#include "engine/system/multinormal.h"

namespace korvelt {

// As the multinormal integral takes them: equalities first.
struct PlaneVariables {
  int equalities = 0;
  Matrix correlations;
  std::vector<double> bounds;
};

enum class PlaneBetas { Used, Form };  // with or without the curvature at own design points
PlaneVariables planeVariables(std::span<const ConstraintPlane* const> planes, int equalities,
                              PlaneBetas betas = PlaneBetas::Used);

// Where the density of equalities changes along their planes, exp(s * v) times the normal density
// is a normal density around s: these are the planes as seen from there.
std::vector<ConstraintPlane> planesSeenByDensity(const CutSetLinearisation& cutSet);

// ln P of a cut set by its planes; with equalities ln of the density of their limit states.
// Nothing: no point meets all constraints.
std::optional<double> YMNORE(const CutSetLinearisation& cutSet,
                             PlaneBetas betas = PlaneBetas::Used);

// The same for the intersection of two cut sets.
std::optional<double> commonProbability(const CutSetLinearisation& a, const CutSetLinearisation& b);

}  // namespace korvelt

// A constrained problem as an iteration sees it: every constraint is divided by the length of its
// first gradient, so that it measures a distance whatever its units are. No penalty could be right
// for all units. Callers never see these values.
#pragma once

#include <span>
#include <vector>

#include "engine/optim/optimiser.h"
#include "numerics/matrix.h"

namespace korvelt {

class ScaledProblem {
 public:
  double f = 0;
  std::vector<double> df;
  std::vector<double> g;
  Matrix dg;  // column j is the gradient of constraint j
  std::vector<double> lower, upper;
  int equalities = 0;

  int variables() const { return static_cast<int>(df.size()); }
  int constraints() const { return static_cast<int>(g.size()); }
  // Multipliers and penalties stand in this order: constraints, lower bounds, upper bounds.
  int multipliers() const { return constraints() + 2 * variables(); }
  bool isEquality(int constraint) const { return constraint < equalities; }

  void start(const BoundedProblem& problem);

  // Chooses the factors from the first values and gradients. The objective may be divided by the
  // root of its value.
  void chooseFactors(const Iterate& first, bool scaleObjective);

  // Take over what the caller was asked for. False when a number among it is none.
  [[nodiscard]] bool takeValues(const Iterate& at);
  [[nodiscard]] bool takeGradients(const Iterate& at);

  // A constraint whose gradient has become short against the first one no longer measures a
  // distance: its factor is chosen anew. Not on a plateau, from which the gradient leads to nothing
  // between the bounds. Returns what the value has been multiplied with, 1 where it stays as it is.
  double renewFactor(int constraint);

  // The constraints that hold the point or may soon do so: equalities, and inequalities with a
  // multiplier or with no more room than `accuracy`. At least one.
  void findActive(std::span<const double> multipliers, double accuracy,
                  std::vector<int>& active) const;

  // The constraints with a multiplier whose gradients belong to an earlier point.
  void findOutdated(std::span<const double> multipliers, std::vector<int>& outdated) const;

  // The sum of all violations at x: in the caller's units, or as distances where the units are so
  // small that every violation would seem harmless. Rounding errors of x don't count.
  double violation(std::span<const double> x) const;

  // In the caller's units: the multiplier that belongs to one of ours.
  double outerMultiplier(int place, double multiplier) const;

 private:
  double objectiveFactor_ = 1;
  std::vector<char> hasGradient_;  // at the point of the values
  std::vector<double> factors_;
  std::vector<double> units_;  // what turns our violations into those of the caller
};

}  // namespace korvelt

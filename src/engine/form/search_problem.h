// The minimisation behind every search for a design point: the distance from the origin, subject to
// scaled limit states, within a box.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/form/design_point.h"

namespace korvelt {

// What is minimised, |v|^2 within the unit sphere and 2|v| - 1 outside: smooth at the origin, and
// not steeper the farther out.
double distanceMeasure(Numbers v);
void findDistanceSlope(Numbers v, std::span<double> slope);

// How far from the origin a search begins that is to start there: it may have no slope.
inline constexpr double firstDistance = 0.01;

// What speaks against a design point.
inline constexpr std::string_view
    nearerPointDoubt =
        "There is a nearer point on the limit state, but it was not found. Set a starting point.",
    edgeDoubt =
        "The limit state has an edge at its nearest point, or that was not found. Check the result "
        "by simulation, or make an event of each side.",
    boundsDoubt = "A nearer point lies behind the bounds of the search.";

// Values and gradients of all constraints.
struct ConstraintSlopes {
  std::vector<double> g;
  Matrix dg;
};

class SearchProblem {
 public:
  SearchProblem(LimitStates& states, const SearchStart& start, const SearchOptions& options,
                const SearchRules& rules, RunHistory& history);

  const SearchOptions& options;
  const SearchRules& rules;
  RunHistory& history;

  // With the start moved off the origin.
  const BoundedProblem& bounded() const { return bounded_; }
  // Where the next search begins.
  void startAt(Numbers v) { bounded_.start.assign(v.begin(), v.end()); }
  bool isWithinBounds(Numbers v) const;
  int coordinates() const { return static_cast<int>(bounded_.start.size()); }
  int constraints() const { return bounded_.constraints; }

  // What an optimiser asks for.
  Status answer(Request request, Iterate& at);

  // The values of all constraints, or also their gradients, in the units of the limit states.
  Status evaluate(Numbers v, Request request, std::span<double> g, Matrix& dg);

  // The result from an iterate and the multipliers that belong to it.
  void take(const Iterate& at, Numbers multipliers, DesignPoint& point) const;

  // Gradients by differences are not exact, which can keep a search from the accuracy that is asked
  // for. One that fails with an iterate up to this Kuhn-Tucker measure has found its point.
  double attainable() const { return options.differences.normal; }
  bool isSolved(const BestIterate& best) const;

  // What the search saw first, close to its start. Nothing: it never asked for gradients.
  const std::optional<ConstraintSlopes>& firstSlopes() const { return firstSlopes_; }

  // What it means for the engineer that an optimiser cannot go on.
  std::string notReached() const;

  // Tells the user why there is no result, unless the rules are quiet.
  void tell(std::string_view reason, std::string_view more = {}) const;

 private:
  void chooseScales();

  LimitStates& states_;
  BoundedProblem bounded_;
  std::vector<int> all_;
  std::vector<double> scales_;  // empty before the first value
  std::vector<double> g_;
  Matrix dg_;
  std::optional<ConstraintSlopes> firstSlopes_;
};

// ---- The methods. Failed: nothing was found, and the user has been told.

Status searchBySqp(SearchProblem& problem, DesignPoint& point);
Status searchBySqpal(SearchProblem& problem, DesignPoint& point);
Status searchByRfcir(SearchProblem& problem, DesignPoint& point);
Status searchBySurface(SearchProblem& problem, DesignPoint& point);

}  // namespace korvelt

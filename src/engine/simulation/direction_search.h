// The probability of an event along one direction of standard normal space: the distances at which
// the event begins and ends are searched, and the probability between them is that of the length of
// a normal vector.
#pragma once

#include <optional>
#include <vector>

#include "engine/evaluation/analysis.h"

namespace korvelt {

// The probability of the event on some rays, with its derivatives by the sensitivity parameters and
// by the means of the normal coordinates. These are empty when they are not wanted.
struct RaySums {
  double probability = 0;
  std::vector<double> byParameters, byMeans;
};

class DirectionSearch {
 public:
  DirectionSearch(Analysis& analysis, SampledEvent event);

  // Evaluates the origin and finds how far the search must go. Failed, after a message: the event
  // has no value there.
  Status initialise();

  // Adds what the ray in this direction, of length 1, contributes.
  Status DSDIRP(Numbers direction, RaySums& sums);

  // Roots that were found limit the search in all later directions.
  struct Limits {
    double radius = 0, probability = 0;
  };
  Limits limits;

 private:
  struct Place {
    double radius = 0, value = 0;
  };
  struct Bracket {
    Place inner, outer;
  };

  Status valueAt(double radius, double& value);
  Status evaluate(double radius, Place& place);
  Status DSNXSL(double step, std::optional<double>& root);
  Status findHiddenPair(const Place& before, std::optional<Bracket>& first);
  Status DSZERO(const Bracket& bracket, std::optional<double>& root);
  double DSRADP(double radius);
  double radiusBeyond(double probability) const;
  Status DSSENS(double radius, double sign, RaySums& sums);

  Analysis& analysis_;
  Evaluator& system_;
  const SampledEvent event_;
  const AnalysisOptions::Directional& options_;
  Distribution squaredLength_;  // of a normal vector
  double atOrigin_ = 0, scale_ = 1;

  Numbers direction_;
  Place last_, current_;           // of the walk along the direction
  std::optional<Bracket> second_;  // of two roots within one step
  std::vector<double> point_, gradient_, derivatives_;
};

}  // namespace korvelt

// The probabilities of events along one direction of standard normal space: where they happen is
// searched, and the probability of that stretch is the one of the length of a normal vector.
#pragma once

#include <vector>

#include "engine/evaluation/analysis.h"
#include "engine/simulation/line_search.h"

namespace korvelt {

// The probability of an event on some rays, with its derivatives by the sensitivity parameters and
// by the means of the normal coordinates. These are empty when they are not wanted.
struct RaySums {
  double probability = 0;
  std::vector<double> byParameters, byMeans;
};

class DirectionSearch {
 public:
  // Of these compound events of the model.
  DirectionSearch(Analysis& analysis, std::span<const int> compounds);

  // Evaluates the origin and finds how far the search must go. Failed, after a message: the events
  // have no value there.
  Status initialise();

  // Adds what the two rays in this direction, of length 1, and its opposite contribute: for each
  // event to its own sums.
  Status DSDIRP(Numbers direction, std::span<RaySums> sums);

  // What was found for an event limits the search for it in all later directions.
  struct Limits {
    double radius = 0, probability = 0;
  };
  std::vector<Limits> limits;  // of each event

  // Whether all limit states had derivatives so far. Without them only probabilities are summed up.
  bool hasDerivatives() const { return hasDerivatives_; }

 private:
  double DSRADP(double radius) const;
  double radiusBeyond(double probability) const;
  void addRay(double sign, const std::vector<LineInterval>& intervals, Limits& limit,
              RaySums& sums) const;
  Status DSSENS(double place, int single, double sign, RaySums& sums);

  Analysis& analysis_;
  Evaluator& system_;
  const AnalysisOptions::Directional& options_;
  Distribution squaredLength_;  // of a normal vector
  EventSearch search_;
  std::vector<EventOnLine> events_;
  bool hasDerivatives_ = true;
  Numbers direction_;
  const std::vector<double> origin_;
  std::vector<double> point_, gradient_;
  const PrintLevel historyLevel_;
};

}  // namespace korvelt

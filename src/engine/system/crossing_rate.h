// How often a system that varies with the time fails: the mean number of times, in a unit of time,
// at which its state enters an intersection of events.
//
// The limit states are replaced by their planes (linearisation.h), and so is how fast each of them
// changes. The intersection is entered through one of its faces: there one limit state falls
// through 0 while all others are below it.
#pragma once

#include "engine/system/cut_set.h"
#include "engine/system/sensitivities.h"

namespace korvelt {

struct CrossingRate {
  double rate = 0;
  std::vector<double> byParameters, byCoordinates;  // derivatives of the rate

  void add(double weight, const CrossingRate& other);
  void scale(double factor);
};

using CrossingRates = std::vector<CrossingRate>;  // of each cut set
CrossingRate sumOf(const CrossingRates& rates);

// How fast a limit state changes, as far as it follows from the coordinates of V.
struct RateOfChange {
  double atOrigin = 0;
  std::vector<double> gradient;
};

struct MovingPlane {
  double beta = 0;
  std::vector<double> normal;
  double gradient = 0;  // length of that of the limit state
  RateOfChange change;
};

// The rate at which the half spaces behind these planes are entered together.
double PSMCRA(const std::vector<MovingPlane>& planes);

// A cut set with the variables on which the changes of its limit states depend.
CutSets::CutSet withChanges(const AnalysisModel& model, const CutSets::CutSet& set);

// The rates of the analysed event, of which `system` is the result, at the present time. Of the
// complement of a union it is the rate at which the complement is left.
Status PSMGO(Analysis& analysis, const SystemResult& system, const SensitivityChoice& choice,
             CrossingRates& rates);

}  // namespace korvelt

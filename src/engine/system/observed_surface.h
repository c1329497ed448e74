// The limit state of an observation, searched for on all lines: how likely it was to observe this
// at any of their places.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/system/observed_event.h"
#include "numerics/monotone_curve.h"

namespace korvelt {

// They lie side by side, and in several rows beside each other.
struct SearchedLines {
  // Those along these directions. With a measured size they must lie closer, and where limit states
  // jump, surfaces bend sharply between them.
  struct Needs {
    bool isMeasured = false, jumps = false;
  };
  SearchedLines(ParallelLines along, const Needs& needs);

  ParallelLines directions;
  std::vector<double> ys, sides;  // where surfaces are searched for; between them they are known
  std::size_t between;            // of the ys, in rows beside the first
  struct Line {
    double y, side, weight;
  };
  std::vector<Line> lines;
};

// Where a surface crosses the lines.
class CrossedPlaces {
 public:
  CrossedPlaces(const SearchedLines& all, double steepness)
      : crossings_(all.sides.size(),
                   std::vector(all.ys.size(), LimitSurface::Crossing{0, steepness})) {}

  // Starts from the last surface: the nearer it is, the fewer values are needed.
  Status find(Evaluator& system, const LimitSurface& surface, const SearchedLines& all, double own);

  double at(double y, double side) const;
  // How far it has moved since the last surface.
  double farthestUp() const { return up_; }
  double farthestDown() const { return down_; }

 private:
  std::vector<std::vector<LimitSurface::Crossing>> crossings_;  // in each row
  std::vector<double> moves_;                                   // since the last surface
  double up_ = 0, down_ = 0;
  std::vector<MonotoneCurve> curves_;  // of the places in the first row; how those in others differ
};

class ObservedSurface {
 public:
  explicit ObservedSurface(const ObservedEvent& theObservation)
      : surface(theObservation.member(), theObservation.own()), observation_(theObservation) {}

  // Failed: the limit state is not such that each line crosses it once.
  Status find(Analysis& analysis, const SearchedLines& all);
  bool isFound() const { return !onLines_.empty(); }
  void forget();  // so that it is found again, for the same own values
  const LogLikelihood& onLine(std::size_t line) const { return onLines_[line]; }

  const ObservedEvent& observation() const { return observation_; }

  const LimitSurface surface;  // in the analysis that has searched for it

 private:
  Status findPlaces(Analysis& analysis, const SearchedLines& all);
  Status findOwnValues(Evaluator& system, const SearchedLines& all);
  bool isAbove() const { return (steepness_ > 0) == rises_; }  // all own values there count
  LogLikelihood likelihoodOn(const SearchedLines::Line& on) const;

  ObservedEvent observation_;
  std::vector<LogLikelihood> onLines_;
  double steepness_ = 0;               // typically
  std::vector<double> searched_;       // own values
  std::vector<CrossedPlaces> places_;  // for each of them
  bool rises_ = true;                  // with the own value
  std::vector<double> read_, logs_;    // between them, and the likelihoods there
};

}  // namespace korvelt

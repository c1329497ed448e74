// Line searches: how far to go along a direction in which a merit function falls.
//
//   search.start(merit, slope, firstStep, longest);
//   while (search.judge(meritAt(search.step())) == LineSearch::Verdict::Again) {}
#pragma once

#include "numerics/minimum_search.h"

namespace korvelt {

class LineSearch {
 public:
  enum class Verdict { Again, Accepted, GivenUp };

  virtual ~LineSearch() = default;

  // `merit` and its `slope` (below 0) belong to step 0. No trial goes beyond `longest`.
  virtual void start(double merit, double slope, double firstStep, double longest) = 0;

  // Judges the trial at step(). Not a number: the functions have no value there.
  virtual Verdict judge(double merit) = 0;

  double step() const { return step_; }
  int trials() const { return trials_; }

 protected:
  explicit LineSearch(int maxTrials) : maxTrials_(maxTrials) {}

  // The last of the trials is never looked at, as it could not be followed by another one.
  bool isExhausted() const { return trials_ >= maxTrials_; }

  int maxTrials_;
  double step_ = 0;
  int trials_ = 0;
};

// Shortens the step until the merit function has fallen by a small part of what its slope promised.
class ShorteningSearch : public LineSearch {
 public:
  // Where less than `negligible` is promised, the function may also rise by as much.
  ShorteningSearch(int maxTrials, double negligible)
      : LineSearch(maxTrials), negligible_(negligible) {}

  void start(double merit, double slope, double firstStep, double longest) override;
  Verdict judge(double merit) override;

 private:
  double negligible_;
  double start_ = 0, slope_ = 0;
  double promised_ = 0;  // change of the merit function by its slope
};

// Doubles the step as long as the merit function falls, then looks for its minimum in between. For
// functions that are cheap and far from quadratic.
class ExpandingSearch : public LineSearch {
 public:
  ExpandingSearch(int maxTrials, double maxStep) : LineSearch(maxTrials), maxStep_(maxStep) {}

  void start(double merit, double slope, double firstStep, double longest) override;
  Verdict judge(double merit) override;

 private:
  enum class Phase { First, Expanding, Minimising };
  struct Trial {
    double step, merit;
  };

  void goTo(double step);
  Verdict expand();
  Verdict minimiseUpTo(double end);
  Verdict minimise(double merit);

  double maxStep_, longest_ = 0;
  Phase phase_ = Phase::First;
  bool isLast_ = false;  // the step has reached its limit
  Trial before_{}, best_{};
  double next_ = 0;  // twice the best step
  double tolerance_ = 0;
  MinimumSearch minimum_;
};

}  // namespace korvelt

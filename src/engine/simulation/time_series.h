// One course of a discrete process: the values that the analysed variable takes from its start to
// its end. From step to step some random variables are drawn anew, some variables take over the
// value that another one had before, and what depends on them or on the time is computed again.
#pragma once

#include <span>

#include "engine/evaluation/analysis.h"

namespace korvelt {

class TimeSeries {
 public:
  explicit TimeSeries(Analysis& analysis);

  // To be called first: a parameter study can change how long the process lasts, or its steps.
  // Failed, after a message: they don't fit together.
  Status initialise();

  std::size_t coordinates() const { return dimension_; }
  std::size_t points() const { return points_; }  // that are recorded; 1: only the end

  // Simulates a course. `values` takes all coordinates at the first point, then those at the next.
  // The value computed at the start is that of the first step's end, and so on. Failed: the model
  // has no value somewhere, or the process does not come to its end; a message has told it.
  Status DPTSIM(RandomStream& random, std::span<double> times, std::span<double> values);

 private:
  void findSteps();
  double valueOf(int variable) const;
  Status setTime(double time);

  Evaluator& system_;
  const AnalysisModel& model_;
  const ProcessInTime& process_;
  const std::size_t dimension_;
  std::size_t points_ = 1;
  std::vector<int> atStart_;  // all that matters, but for the start itself
  std::vector<int> eachStep_;
  std::vector<int> drawn_;  // places in V
  std::vector<double> v_;
  ModelPoint first_, next_;
};

}  // namespace korvelt

// When a process in time begins and how long it lasts, and means over that time.
#pragma once

#include "base/function_ref.h"
#include "engine/system/crossing_rate.h"

namespace korvelt {

class ProcessSpan {
 public:
  // The parameters are those by which derivatives are wanted.
  ProcessSpan(Analysis& analysis, std::span<const SensitivityParameter> parameters)
      : analysis_(analysis), parameters_(parameters.begin(), parameters.end()) {}

  // To be called first. `owner` has the parameters; `update` gives the system the inputs that
  // follow from the present ones there.
  Status find(Evaluator& owner, FunctionRef<Status()> update);

  double start() const { return start_.value; }
  double duration() const { return duration_.value; }  // 0: none is given

  // The parameters, and the time behind them where one of them moves the beginning or the end.
  const std::vector<SensitivityParameter>& parameters() const { return parameters_; }
  // Takes the derivative by the time, which stands last, into those by the parameters, for a value
  // at the start.
  void followStart(std::vector<double>& byParameters) const;
  // How the duration changes with a parameter.
  double durationBy(std::size_t parameter) const { return duration_.by[parameter]; }

  // The mean of the rates over the duration: the trapezoidal rule with as many points as the
  // options say. `ratesAt` has the derivatives by parameters(). Without a duration it is the rate
  // at the start.
  Status mean(FunctionRef<Status(double time, CrossingRates& rates)> ratesAt,
              CrossingRates& rates) const;

 private:
  struct Instant {
    double value = 0;
    std::vector<double> by;  // the parameters
  };
  std::vector<int> variablesBehind() const;
  Status read(double& start, double& duration);
  bool moves() const { return count_ < parameters_.size(); }

  Analysis& analysis_;
  std::vector<SensitivityParameter> parameters_;
  std::size_t count_ = 0;  // of those that were asked for
  Instant start_, duration_;
};

// The place of the time itself among the inputs of the model.
inline InputPlace timeOf(const AnalysisModel& model) { return {model.process.time, 0}; }

}  // namespace korvelt

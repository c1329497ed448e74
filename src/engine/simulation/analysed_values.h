// What the distribution of an analysis is of: the value of its event, or those of all members of a
// vector.
#pragma once

#include <span>

#include "engine/evaluation/evaluator.h"

namespace korvelt {

class AnalysedValues {
 public:
  explicit AnalysedValues(const AnalysisModel& model) : model_(model) {}

  int SIMNCO() const;  // how many there are

  const ModelCoordinate& coordinate(int index) const;  // of a vector

  // At the present point. Of a conditioned event it is the value of the event itself; where
  // `condition` is not below 0 the point does not count. Without a condition that is always below.
  void CSVECV(const Evaluator& system, std::span<double> values, double& condition) const;

 private:
  const CompoundEvent& analysed() const { return model_.compounds[model_.conditioned() ? 1 : 0]; }
  bool isVector() const { return analysed().type == CompoundEvent::Type::Vector; }
  const AnalysisModel& model_;
};

}  // namespace korvelt

#include "engine/simulation/analysed_values.h"

namespace korvelt {

int AnalysedValues::SIMNCO() const {
  return isVector() ? static_cast<int>(analysed().members.size()) : 1;
}

const ModelCoordinate& AnalysedValues::coordinate(int index) const {
  const CompoundEvent::Member& member = analysed().members[static_cast<std::size_t>(index)];
  return model_.subproblems[static_cast<std::size_t>(model_.system)]
      .events[static_cast<std::size_t>(member.index)]
      .left;
}

void AnalysedValues::CSVECV(const Evaluator& system, std::span<double> values,
                            double& condition) const {
  condition = model_.conditioned() ? system.compoundEvent(2) : -1;
  if (isVector())
    for (std::size_t i = 0; i < values.size(); ++i)
      values[i] = system.limitState(analysed().members[i].index);
  else
    values[0] = model_.conditioned() ? system.compoundEvent(1) : system.analysedEvent();
}

}  // namespace korvelt

#include "engine/simulation/analysed_values.h"

namespace korvelt {

int AnalysedValues::SIMNCO() const {
  return isVector() ? static_cast<int>(model_.compounds[0].members.size()) : 1;
}

void AnalysedValues::CSVECV(const Evaluator& system, std::span<double> values,
                            double& condition) const {
  condition = -1;
  if (model_.conditioned()) {
    values[0] = system.compoundEvent(1);
    condition = system.compoundEvent(2);
  } else if (!isVector()) {
    values[0] = system.analysedEvent();
  } else {
    for (std::size_t i = 0; i < values.size(); ++i) {
      const CompoundEvent::Member& member = model_.compounds[0].members[i];
      values[i] =
          member.compound ? system.compoundEvent(member.index) : system.limitState(member.index);
    }
  }
}

}  // namespace korvelt

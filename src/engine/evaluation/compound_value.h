// How a compound event follows from the single events of the system.
#pragma once

#include <algorithm>

#include "engine/model/analysis_model.h"

namespace korvelt {

// `single` gives a single event as a number that is below 0 when it occurs, or as anything else
// that is ordered like that. A union occurs with its first member, everything else with its last
// one.
template <class Single>
auto compoundValue(const AnalysisModel& model, int compound, const Single& single)
    -> decltype(single(0)) {
  const CompoundEvent& event = model.compounds[static_cast<std::size_t>(compound)];
  const auto valueOf = [&](const CompoundEvent::Member& member) {
    return member.compound ? compoundValue(model, member.index, single) : single(member.index);
  };
  auto value = valueOf(event.members[0]);
  for (std::size_t i = 1; i < event.members.size(); ++i) {
    switch (event.type) {
      case CompoundEvent::Type::Union:
        value = std::min(value, valueOf(event.members[i]));
        break;
      case CompoundEvent::Type::Intersection:
      case CompoundEvent::Type::Conditioned:
        value = std::max(value, valueOf(event.members[i]));
        break;
      case CompoundEvent::Type::Single:
      case CompoundEvent::Type::Vector:
        break;
    }
  }
  return value;
}

}  // namespace korvelt

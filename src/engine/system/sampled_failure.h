// The probabilities of observed_failure.h by samples: for events that no lines cross, such as those
// of welds whose repairs leave them several uncertain loads in common, and where nothing was
// observed.
#pragma once

#include "engine/system/limit_surface.h"
#include "engine/system/observed_failure.h"

namespace korvelt {

struct SampledObservation {
  std::string event;
  CutSets::Member member;
  int own = 0;  // the coordinate of a variable that only this event has
};

// Failed: a limit state has no values, or all this is never observed.
Status sampleFailure(Analysis& analysis, const CutSets::Member& failure,
                     const std::vector<SampledObservation>& observations,
                     std::shared_ptr<const ObservedFailure>& observed);

}  // namespace korvelt

// Simulations that estimate one event at a time: of a conditioned event both probabilities behind
// it are simulated, and then combined.
#pragma once

#include "engine/simulation/estimate.h"
#include "engine/simulation/run_frame.h"

namespace korvelt {

// How such a method stores its results.
struct EventSimulation {
  PartType part;
  const ResultItem<double>& index;  // the reliability index
};

// `simulate` estimates one event and stores it at the level.
using SimulateEvent = FunctionRef<Status(SampledEvent, PartLevel, ProbabilityEstimate&)>;
Status estimateEvent(Analysis& analysis, const EventSimulation& method, SimulateEvent simulate,
                     ProbabilityEstimate& estimate);

}  // namespace korvelt

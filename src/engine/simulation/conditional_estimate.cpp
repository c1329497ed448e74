#include "engine/simulation/conditional_estimate.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/refusal.h"

namespace korvelt {
namespace {

constexpr EstimateLabels labels{"Estimated Probability:        ", "Standard dev. of Probability: ",
                                "Coeff of Var. of Probability: ", "Estimated Reliability index:  "};

// P(A|B) = P(A and B) / P(B), from two independent estimates.
Status combine(Analysis& analysis, const EventSimulation& method,
               const ProbabilityEstimate& intersection, const ProbabilityEstimate& condition,
               ProbabilityEstimate& estimate) {
  if (!condition.probability || !intersection.probability || *condition.probability <= 0) {
    line("Cannot calculate conditional probability");
    return refuseAt(Level::Usual, !condition.probability
                                      ? "Probability of conditioning event has not been calculated"
                                  : !intersection.probability
                                      ? "Probability of intersection event has not been calculated"
                                      : "Probability of conditioning event is zero");
  }
  // Their errors can put the first above the second.
  const double ratio = std::min(1.0, *intersection.probability / *condition.probability);
  estimate = {ratio, {}};
  if (intersection.deviation && condition.deviation) {
    estimate.deviation =
        std::hypot(*intersection.deviation, ratio * *condition.deviation) / *condition.probability;
  }
  line(" ");
  line("Final results:", analysis.model.compounds[0].name);
  line(" ");
  estimateLines(labels, estimate);
  MSGUSE(Level::Information);
  ResultPart part = analysis.result.part({.type = method.part});
  part.put(item::probability, estimate.storedProbability());
  part.put(method.index, estimate.index().value_or(undefinedNumber));
  part.put(item::probabilityDeviation, estimate.storedDeviation());
  return part.finish();
}

}  // namespace

Status estimateEvent(Analysis& analysis, const EventSimulation& method, SimulateEvent simulate,
                     ProbabilityEstimate& estimate) {
  if (!analysis.model.conditioned())
    return simulate(SampledEvent::Analysed, PartLevel::None, estimate);
  ProbabilityEstimate intersection, condition;
  say(Level::Information, {"", "Analysing intersection event in conditional calculation"});
  Status status = simulate(SampledEvent::Analysed, PartLevel::Intersection, intersection);
  if (status != Status::Ok) return status;
  say(Level::Information, {"", "Analysing conditioning event in conditional calculation"});
  analysis.random = RandomStream(analysis.options.seeds);
  status = simulate(SampledEvent::Condition, PartLevel::Condition, condition);
  if (status != Status::Ok) return status;
  return combine(analysis, method, intersection, condition, estimate);
}

}  // namespace korvelt

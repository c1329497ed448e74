#include "app/analyses/failure_steps.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "engine/results/items.h"
#include "engine/results/queries.h"
#include "physics/unlimited_life.h"

namespace korvelt {
namespace {

// SORM or a simulation is better than FORM.
ResultQuantity bestOf(const StoredResult& result, std::string_view quantity) {
  const std::string name(quantity);
  ResultQuantity best;
  for (const ResultQuantity& each : PIRSNM(result)) {
    if (each.name == name + "-SORM" || (each.name == name && name == "Beta") ||
        (each.name == "Probability" && name == "Prob"))
      return each;
    if (each.name == name + "-FORM") best = each;
  }
  return best;
}

}  // namespace

std::vector<FailureStep> failureSteps(const StoredResult& result) {
  std::vector<FailureStep> steps;
  const std::vector<double> times = result.common().values(item::studyValues);
  const auto values = PIRSVL(result, {bestOf(result, "Prob"), bestOf(result, "Beta")});
  for (std::size_t i = 0; i < std::min(times.size(), values.size()); ++i)
    steps.push_back({times[i], values[i][0], values[i][1]});
  return steps;
}

bool isLifeUnlimited(const StoredResult& result) {
  const StoredPart point = result.part({.type = PartType::Deterministic});
  const std::vector<double> values = point.values(item::topVariableValues);
  return !values.empty() && values[0] >= unlimitedLife;
}

}  // namespace korvelt

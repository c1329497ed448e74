#pragma once

#include <optional>
#include <vector>

namespace korvelt {

// The failure probability at a time.
struct FailureStep {
  double time = 0;
  std::optional<double> probability = {}, beta = {};
};

// Of the engine's current result, one for each time.
std::vector<FailureStep> currentFailureSteps();

}  // namespace korvelt

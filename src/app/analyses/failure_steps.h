#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace korvelt {

// The failure probability at a time.
struct FailureStep {
  double time = 0;
  std::optional<double> probability = {}, beta = {};
};

// Of the engine's current result, one for each time.
std::vector<FailureStep> currentFailureSteps();

// Whether the current result is the deterministic life of a weld that no load cycle damages.
bool isLifeUnlimited();
inline constexpr std::string_view lifeIsUnlimited =
    "No load cycle does any damage: the life is unlimited.";

}  // namespace korvelt

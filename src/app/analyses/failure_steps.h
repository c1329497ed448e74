#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/results/result_parts.h"

namespace korvelt {

// The failure probability at a time. It does not exist where the analysis has failed.
struct FailureStep {
  double time = 0;
  std::optional<double> probability = {}, beta = {};

  bool exists() const { return probability || beta; }
};
inline constexpr std::string_view noResult = "No result: the analysis failed";

// Of a stored result, one for each time. Empty when there is no such result.
std::vector<FailureStep> failureSteps(const StoredResult& result);

// Whether it is the deterministic life of a weld that no load cycle damages.
bool isLifeUnlimited(const StoredResult& result);
inline constexpr std::string_view lifeIsUnlimited =
    "No load cycle does any damage: the life is unlimited.";

}  // namespace korvelt

// What the engine has stored of the analyses of fatigue points.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace korvelt {

// The failure probability at a time.
struct FailureStep {
  double time = 0;
  std::optional<double> probability = {}, beta = {};
};

// Of a stored result, one for each time. Empty when there is no such result.
std::vector<FailureStep> failureSteps(const std::string& result);

// Puts the probability and the reliability index into a field of the current print table and the
// next one.
void putFailure(int field, const FailureStep& step);

// Prints the time until failure, its distribution or a number. 1: there is no such result.
[[nodiscard]] int printLife(const std::string& result);

}  // namespace korvelt

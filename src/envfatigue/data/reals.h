// Lists of numbers on their way from the model file, which holds `float`, and back.
#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "base/numbers.h"

namespace korvelt {

inline std::vector<double> asDoubles(std::span<const float> numbers) {
  std::vector<double> converted(numbers.size());
  std::ranges::transform(numbers, converted.begin(), GRR2DP);
  return converted;
}

inline std::vector<float> asReals(std::span<const double> numbers) {
  return {numbers.begin(), numbers.end()};
}

}  // namespace korvelt

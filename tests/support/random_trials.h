// How many random models a test tries, and which: a slice of them usually, all with
// KORVELT_LONG_TESTS=1, as many as KORVELT_TRIALS says, and others with KORVELT_SEED=12.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <numeric>
#include <vector>

namespace korvelt {

inline int randomTrials(int slice, int all) {
  const char* const wanted = std::getenv("KORVELT_TRIALS");
  return wanted ? std::atoi(wanted) : std::getenv("KORVELT_LONG_TESTS") ? all : slice;
}

inline unsigned randomSeed(unsigned usual) {
  const char* const wanted = std::getenv("KORVELT_SEED");
  return wanted ? static_cast<unsigned>(std::atoi(wanted)) : usual;
}

// The same for models that have numbers: `some` of them usually, else those from the seed on.
inline std::vector<int> randomNumbers(std::vector<int> some, int all) {
  const int trials = randomTrials(0, all);
  if (trials == 0 && !std::getenv("KORVELT_SEED")) return some;
  std::vector<int> numbers(std::max(trials, 1));
  std::iota(numbers.begin(), numbers.end(), randomSeed(1));
  return numbers;
}

}  // namespace korvelt

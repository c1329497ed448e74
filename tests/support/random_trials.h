// How many random models a test tries, and which: a slice of them usually, all with
// KORVELT_LONG_TESTS=1, as many as KORVELT_TRIALS says, and others with KORVELT_SEED=12.
#pragma once

#include <cstdlib>

namespace korvelt {

inline int randomTrials(int slice, int all) {
  const char* const wanted = std::getenv("KORVELT_TRIALS");
  return wanted ? std::atoi(wanted) : std::getenv("KORVELT_LONG_TESTS") ? all : slice;
}

inline unsigned randomSeed(unsigned usual) {
  const char* const wanted = std::getenv("KORVELT_SEED");
  return wanted ? static_cast<unsigned>(std::atoi(wanted)) : usual;
}

}  // namespace korvelt

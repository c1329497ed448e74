#pragma once

#include "app/limitstates/inputs.h"
#include "app/limitstates/sea_input.h"
#include "physics/sn/stress_ranges.h"

namespace korvelt {

// The long-term stress ranges at a fatigue point.
struct StressInput {
  StressType type = StressType::Constant;
  double range = 0;     // Constant
  double lnA = 0;       // WeibullAB: logarithm of the scale
  double inverseB = 0;  // and 1 / shape
  double cyclesPerSecond = 0;
  SeaInput sea;  // SumRayleigh

  StressRanges ranges() const;
};

void LSISTR(Inputs& in, StressInput& stress);

}  // namespace korvelt

// What a new fatigue point on the frame takes from it.
#pragma once

#include <string>

#include "app/structure/hot_spots.h"
#include "app/tables/force_data.h"
#include "base/status.h"

namespace korvelt {

// What a hot spot is made of, and the stresses there.
struct HotSpotStresses {
  std::string geometry{};
  double width = 0, thickness = 0;
  ForceCoefficients coefficients{};  // SCFs, and the stresses for unit forces
};

// Failed, with message lines: the frame has none there.
Status stressesAt(const HotSpot& spot, HotSpotStresses& stresses);

// Gives a point its stresses, transfer functions and SN curve. Where they are complete, its stress
// ranges come from the sea; a message tells what is missing. 1, with message lines: the SN curve
// cannot be assigned.
Status takeFromFrame(Record<fatiguePoints>, const HotSpot& spot, const HotSpotStresses& stresses);

}  // namespace korvelt

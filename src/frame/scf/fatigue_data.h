// What a fatigue point takes from the frame: the SCFs and the SN curve of a member's check
// position. Positions count from 1.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "physics/joints/joint.h"

namespace korvelt {

struct PositionScfs {
  std::string rule;                      // the symmetry by which they were spread, or "*FAILURE*"
  std::array<ScfTriple, 24> hotspots{};  // 1 and 13 are saddles, 7 and 19 crowns
};

// Fails when the member has no such position.
Status FGTFAT(int member, int position, PositionScfs& scfs);

// From the stress unit of an SN curve to that of the frame, for the material at a position. Curves
// of design standards are in N/m2, for steel; all others are in the unit of the frame: 1. Fails,
// with the reason, when the frame has no Young's modulus there, or one in another unit.
Status stressUnitFactor(int member, int position, std::string_view curve, double& factor);

struct PositionCurve {
  std::string name{};  // blank: none is assigned
  double stressUnitFactor = 1;
};

// Fails when there is no such position, or the model lacks the curve.
Status FGTSNC(int member, int position, PositionCurve& curve);

}  // namespace korvelt

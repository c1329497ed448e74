// Rings inside the chord make a joint stiffer: factors on its SCFs.
#pragma once

#include "physics/joints/parameters.h"

namespace korvelt {

struct RingChecks {
  bool limitChord = false;  // the joint's numbers
  bool limitRings = false;  // those of the rings
  bool messages = false;
};

// The factors for a joint type. Without rings they are not defined.
JointScfs SCRING(const JointGeometry& joint, JointType type, const JointRings& rings,
                 const RingChecks& checks);

}  // namespace korvelt

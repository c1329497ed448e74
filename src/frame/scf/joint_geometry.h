// A joint of the frame as the SCF equations want it.
#pragma once

#include "frame/scf/classification.h"
#include "physics/joints/joint.h"

namespace korvelt {

JointGeometry jointGeometry(int joint, const JointClasses& classes);

}  // namespace korvelt

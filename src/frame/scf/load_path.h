// What the braces of a joint carry, and in which shares the joint balances the analysed one.
#pragma once

#include "frame/scf/classification.h"
#include "physics/joints/joint.h"

namespace korvelt {

// The influence method, as in the setting "SCF INFLUENCE METHOD": with the braces in the plane of
// the analysed one, or with those in all planes.
enum class InfluenceMethod { None, OnePlane, AllPlanes };

// Reads the loads for the influence method or, without it, the shares of a joint that is defined by
// its load path. Waves wear a joint: of all their result cases those count in which the axial force
// of the analysed brace, or its bending moment out of the plane, is largest, at the moment when it
// peaks or at the phase angle that the frame gives. Fails without forces.
Status JLDCLS(int joint, InfluenceMethod influence, JointClasses& classes, JointLoads& loads);

}  // namespace korvelt

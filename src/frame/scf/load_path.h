// What the braces of a joint carry, and in which shares the joint balances the analysed one.
#pragma once

#include "frame/scf/classification.h"
#include "physics/joints/joint.h"

namespace korvelt {

// The result case in which a brace's axial force at the joint is largest; noRecord without results.
int governingCase(const BraceEnd& brace);

// The influence method, as in the setting "SCF INFLUENCE METHOD": with the braces in the plane of
// the analysed one, or with those in all planes.
enum class InfluenceMethod { None, OnePlane, AllPlanes };

// Reads the forces of a result case at the first phase angle: the loads for the influence method
// or, without it, the shares of a joint that is defined by its load path. Fails without forces.
Status JLDCLS(int joint, int resultCase, InfluenceMethod influence, JointClasses& classes,
              JointLoads& loads);

}  // namespace korvelt

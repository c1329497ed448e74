// What the braces of a joint carry, and in which shares the joint balances the analysed one.
#pragma once

#include "frame/scf/classification.h"
#include "physics/joints/joint.h"

namespace korvelt {

// The result case in which a brace's axial force at the joint is largest; noRecord without results.
int governingCase(const BraceEnd& brace);

// Reads the forces of a result case at the first phase angle: the shares of a joint that is defined
// by its load path, and the loads for the influence method, whose other planes count only with
// `allPlanes`. Returns 0; another status, with message lines and all as it was, without forces.
[[nodiscard]] int JLDCLS(int joint, int resultCase, bool allPlanes, JointClasses& classes,
                         JointLoads& loads);

}  // namespace korvelt

// SCFs by influence functions: what a brace's own load causes at it, and what the loads of the
// other braces add, in proportion to its own.
#pragma once

#include <optional>

#include "physics/joints/parameters.h"

namespace korvelt {

// Nothing, after a warning, when there are more opposite braces than the method was made for.
std::optional<JointScfs> influenceScfs(JointRatios joint, JointType type, const JointLoads& loads);

}  // namespace korvelt

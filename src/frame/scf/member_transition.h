// The SCF where a member's section changes.
#pragma once

#include <string_view>
#include <vector>

#include "base/status.h"

namespace korvelt {

struct TransitionRule {
  std::string_view rule, symmetry;  // as the frame's SCF rule has them
  float first = 0, second = 0;      // its parameters
  double tolerance = 0;             // of the fabrication
};

// The axial SCF for "BUTT-WELD" or "CONE-TRANSITION" at a position of a member. Fails after a
// message when the rule does not fit there.
Status SCFBWC(int member, float position, const TransitionRule& rule, double& scf);

}  // namespace korvelt

// SCFs for the axial stress of a member where its section changes: at a butt weld between two
// tubes, or where a tube becomes a cone.
#pragma once

#include "base/status.h"

namespace korvelt {

struct TubeSection {
  double diameter = 0, thickness = 0;
};

struct MemberTransition {
  TubeSection before, after;  // the sections that meet
  TubeSection farEnd{};       // of the cone
  double coneLength = 0;      // 0: both are tubes
  bool coneIsBefore = false;
  bool onCone = false;  // the SCF is wanted for the cone, not for the tube
};

struct TransitionScf {
  double scf = 1;
  double first = 0, second = 0;  // the numbers that it was computed with
};

// `eccentricity` of the walls and `length` of the taper of the thicker one; 0: from the
// thicknesses. `tolerance` is added to the eccentricity.
TransitionScf buttWeldScf(const MemberTransition& transition, double eccentricity, double length,
                          double tolerance);

// The same with a taper of 1 to `slope`. Fails without a slope.
Status slopedButtWeldScf(const MemberTransition& transition, double slope, double tolerance,
                         TransitionScf& scf);

enum class ConeSurface { Outside, Inside, Larger };

// `ringArea` and `ringDistance` of a ring that stiffens the junction; 0: none. Fails without
// a cone.
Status coneScf(const MemberTransition& transition, ConeSurface surface, double ringArea,
               double ringDistance, TransitionScf& scf);

}  // namespace korvelt

// For tests: a frame with one joint, without responses to waves.
#pragma once

#include <string>

namespace korvelt {

// A brace at 60 degrees on a chord, in mm; 1e5 N per metre of wave amplitude.
inline const std::string yJoint = R"(
unit 1000 2.1e5                 # millimetres
section CHO GPIPE 0 1000 40
section BRC GPIPE 0 500 20
joint 1 -2000 0 0
joint 2 0 0 0
joint 3 2000 0 0
joint 4 1000 0 1732.0508
member C1 1 2 CHO CHORD CHORD
member C2 2 3 CHO CHORD CHORD
member B1 2 4 BRC BRACE NONE rule=EFTHYMIOU curve=NO-T-S
forces B1 0 1e5 0 0 0 0
)";

}  // namespace korvelt

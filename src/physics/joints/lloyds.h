// The equations of Lloyd's Register for K and KT joints: the SCFs of every brace as if it were
// alone (a T joint), what its neighbours leave of them, and what their loads add.
#pragma once

#include "physics/joints/parameters.h"

namespace korvelt::lloyds {

enum class Loaded { Alone, All };  // the analysed brace, or all braces in balance

JointScfs jointK(const JointRatios& joint, Loaded loaded);
JointScfs jointOuterKT(const JointRatios& joint, Loaded loaded);
JointScfs jointCentralKT(const JointRatios& joint, Loaded loaded);

}  // namespace korvelt::lloyds

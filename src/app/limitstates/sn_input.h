#pragma once

#include "app/limitstates/inputs.h"
#include "physics/sn/sn_curve.h"

namespace korvelt {

// The SN curve of a fatigue point, with or without the damage at which it fails.
enum class MinerSum { Given, None };
void LSISNM(Inputs& in, MinerSum minerSum, SnInput& sn);

}  // namespace korvelt

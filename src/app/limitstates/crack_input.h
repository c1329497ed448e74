// The input of crack growth: its law, the geometry around the crack, and the weld beside it.
#pragma once

#include "app/limitstates/common_input.h"
#include "physics/crack/crack_growth.h"

namespace korvelt {

// A record whose data a function reads when an analysis begins; noRecord where it needs none.
struct CrackRecords {
  int geometry = -1, weld = -1;
};

void LSICGM(Inputs& in, CrackGrowthLaw& law);
void LSICGF(Inputs& in, CrackGrowthInput& crack, CrackRecords& records);
void LSICGW(Inputs& in, CrackGrowthInput& crack, CrackRecords& records);

}  // namespace korvelt

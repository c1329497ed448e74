// The input of crack growth: its law, the geometry around the crack, and the weld beside it.
#pragma once

#include "app/limitstates/common_input.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/weld_effects.h"
#include "physics/crack/crack_growth.h"

namespace korvelt {

// A record whose data a function reads when an analysis begins; noRecord where it needs none.
struct CrackRecords {
  Record<geometryFunctions> geometry;
  Record<weldEffects> weld;
};

void LSICGM(Inputs& in, CrackGrowthLaw& law);
void LSICGF(Inputs& in, CrackGrowthInput& crack, CrackRecords& records);
void LSICGW(Inputs& in, CrackGrowthInput& crack, CrackRecords& records);

}  // namespace korvelt

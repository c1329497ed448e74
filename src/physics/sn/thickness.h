// Thick plates live shorter than the thin ones that SN curves were measured on.
#pragma once

#include "base/status.h"

namespace korvelt {

// Thicknesses in the unit of the member's thickness.
struct ThicknessCorrection {
  double reference = 0;  // 0: the curve needs no correction
  double cutoff = 0;     // thinner members count as this thick
  double exponent = 0;
};

// The factor on the stress ranges, (thickness / reference)^exponent; 1 without a correction.
// Fails, with a message line, when the curve needs a thickness and there is none.
Status EFTHCF(const ThicknessCorrection& correction, double thickness, double& factor);

}  // namespace korvelt

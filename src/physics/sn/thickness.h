// Thick plates live shorter than the thin ones that SN curves were measured on.
#pragma once

namespace korvelt {

// Thicknesses in the unit of the member's thickness.
struct ThicknessCorrection {
  double reference = 0;  // 0: the curve needs no correction
  double cutoff = 0;     // thinner members count as this thick
  double exponent = 0;
};

// The factor on the stress ranges, (thickness / reference)^exponent; 1 without a correction.
// Returns 0; or 1, with a message line, when the curve needs a thickness and there is none.
[[nodiscard]] int EFTHCF(const ThicknessCorrection& correction, double thickness, double& factor);

}  // namespace korvelt

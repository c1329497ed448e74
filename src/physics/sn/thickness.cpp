#include "physics/sn/thickness.h"

#include <algorithm>
#include <cmath>

#include "base/refusal.h"

namespace korvelt {

Status EFTHCF(const ThicknessCorrection& correction, double thickness, double& factor) {
  if (!(correction.reference > 0)) {
    factor = 1;
    return Status::Ok;
  }
  if (!(thickness > 0))
    return refuse("SN curve with thickness correction, but no nominal thickness");
  factor =
      std::pow(std::max(thickness, correction.cutoff) / correction.reference, correction.exponent);
  return Status::Ok;
}

}  // namespace korvelt

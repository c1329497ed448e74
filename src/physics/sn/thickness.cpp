#include "physics/sn/thickness.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"

namespace korvelt {

int EFTHCF(const ThicknessCorrection& correction, double thickness, double& factor) {
  if (!(correction.reference > 0)) {
    factor = 1;
    return 0;
  }
  if (!(thickness > 0)) {
    line("SN curve with thickness correction, but no nominal thickness");
    return 1;
  }
  factor =
      std::pow(std::max(thickness, correction.cutoff) / correction.reference, correction.exponent);
  return 0;
}

}  // namespace korvelt

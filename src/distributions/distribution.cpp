#include "distributions/distribution.h"

namespace korvelt {

void DISATR(Distribution& distribution, int extreme) {
  distribution.extreme_ = extreme;
  distribution.moments_ = {};
}

}  // namespace korvelt

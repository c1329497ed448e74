#pragma once

#include "app/tables/welds.h"

namespace korvelt {

// Prints how crack growth at a fatigue point, or after a repair, was calibrated. 0, also when the
// user has stopped the listing; 1 after a recorded error.
[[nodiscard]] int CGCPRI(const Weld& weld);

}  // namespace korvelt

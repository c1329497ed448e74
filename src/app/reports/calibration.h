#pragma once

#include "app/tables/welds.h"
#include "base/status.h"

namespace korvelt {

// Prints how crack growth at a fatigue point, or after a repair, was calibrated. Ok, also when the
// user has stopped the listing; Failed after a recorded error.
Status CGCPRI(const Weld& weld);

}  // namespace korvelt

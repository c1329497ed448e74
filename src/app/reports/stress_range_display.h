#pragma once

#include "app/tables/welds.h"
#include "base/status.h"

namespace korvelt {

// A graph of the long-term distribution of stress ranges at a fatigue point or after an inspection.
// Ok, or Failed after a recorded error.
Status STRDIS(const Weld& weld);

}  // namespace korvelt

#pragma once

#include "app/tables/welds.h"

namespace korvelt {

// A graph of the long-term distribution of stress ranges at a fatigue point or after an inspection.
// 0, or 1 after a recorded error.
[[nodiscard]] int STRDIS(const Weld& weld);

}  // namespace korvelt

// How member forces become the stress at a fatigue point: by stress concentration factors or by
// influence coefficients, with the force transfer functions that go with them.
#pragma once

#include "app/tables/app_table.h"

namespace korvelt {

extern const AppTable forceData;

enum class ForceDataType { None = 1, Scf, Influence };

}  // namespace korvelt

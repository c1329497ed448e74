// What a result tells about its analysis, beside the values of the method: the common part.
#pragma once

#include "engine/driver/methods.h"

namespace korvelt {

// Stores it, names the result and makes it the current one. Failed: it could not be stored; a
// message has said so, and the last result is still there.
Status storeResult(Analysis& analysis, const MethodRun& run, double cpuSeconds);

}  // namespace korvelt

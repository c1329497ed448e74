// What a result tells about its analysis, beside the values of the method: the common part.
#pragma once

#include <string>
#include <vector>

#include "engine/driver/methods.h"

namespace korvelt {

// How people know what was analysed.
struct RunTitle {
  std::string object;
  std::vector<std::string> descriptions;  // of the object and its condition; some may be blank
};

// Stores it, names the result and makes it the current one. Failed: it could not be stored; a
// message has said so, and the last result is still there.
Status storeResult(Analysis& analysis, const RunTitle& title, const MethodRun& run,
                   double cpuSeconds);

}  // namespace korvelt

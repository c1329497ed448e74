#pragma once

#include <string>
#include <vector>

#include "base/status.h"

namespace korvelt {

// Prints transfer functions for wave directions, in degrees, and all their Froude numbers, which
// get a column on demand. Tells which directions a function hasn't got.
Status EFPTRC(const std::vector<std::string>& names, const std::vector<double>& directions,
              bool showFroudes);

}  // namespace korvelt

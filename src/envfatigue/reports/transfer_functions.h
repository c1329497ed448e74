#pragma once

#include <string>
#include <vector>

namespace korvelt {

// Prints transfer functions for wave directions, in degrees, and all their Froude numbers, which
// get a column on demand. Tells which directions a function hasn't got. 0, also when the user has
// stopped the listing; 1 after a message.
[[nodiscard]] int EFPTRC(const std::vector<std::string>& names,
                         const std::vector<double>& directions, bool showFroudes);

}  // namespace korvelt

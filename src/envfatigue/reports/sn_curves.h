#pragma once

#include <string>
#include <vector>

namespace korvelt {

// Prints SN curves: their lines, and how they are corrected for the thickness. 0, also when the
// user has stopped the listing; 1 after a recorded error.
[[nodiscard]] int EFPSNC(const std::vector<std::string>& names);

}  // namespace korvelt

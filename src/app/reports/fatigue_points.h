#pragma once

#include <vector>

namespace korvelt {

// Prints fatigue points with all that was assigned to them. 0, also when the user has stopped the
// listing; 1 after a recorded error.
[[nodiscard]] int FAPPRI(const std::vector<int>& points);

}  // namespace korvelt

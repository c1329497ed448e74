#pragma once

#include <vector>

namespace korvelt {

// Prints inspections with what was observed, repaired and assigned. 0, also when the user has
// stopped the listing; 1 after a recorded error.
[[nodiscard]] int ISPPRI(const std::vector<int>& all);

}  // namespace korvelt

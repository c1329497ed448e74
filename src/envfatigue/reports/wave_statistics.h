#pragma once

#include <string>
#include <vector>

namespace korvelt {

// Prints wave statistics: the cells of scatter diagrams, the numbers of parametric models. 0, also
// when the user has stopped the listing; 1 after a message.
[[nodiscard]] int printWaveStatistics(const std::vector<std::string>& names);

}  // namespace korvelt

#pragma once

#include <string>
#include <vector>

#include "base/status.h"

namespace korvelt {

// Prints wave statistics: the cells of scatter diagrams, the numbers of parametric models.
Status printWaveStatistics(const std::vector<std::string>& names);

}  // namespace korvelt

#pragma once

#include <string>

#include "envfatigue/data/wave_statistics.h"

namespace korvelt {

// Prints a parametric model of wave heights and periods, with the periods and largest heights that
// follow from it. 0 or the status of the print table.
[[nodiscard]] int EFPNOR(const std::string& name, const WaveStatisticsData& statistics);

}  // namespace korvelt

#pragma once

#include <string>

#include "base/status.h"
#include "envfatigue/data/wave_statistics.h"

namespace korvelt {

// Prints a parametric model of wave heights and periods, with the periods and largest heights that
// follow from it.
Status EFPNOR(const std::string& name, const WaveStatisticsData& statistics);

}  // namespace korvelt

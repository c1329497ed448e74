#pragma once

#include <string>
#include <vector>

#include "base/status.h"

namespace korvelt {

// Print wave spectra and the functions of earthquakes.

// The parameters of wave spectra, in a table for each type.
Status EFPWSP(const std::vector<std::string>& names);

// The points of functions. What they are stands in the title: "wave spectrum".
Status EFPRSP(const std::vector<std::string>& names, const std::string& what);

// Earthquake damping: a constant or the points of a function.
Status EFPDMP(const std::vector<std::string>& names);

}  // namespace korvelt

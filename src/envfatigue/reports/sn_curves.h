#pragma once

#include <string>
#include <vector>

#include "base/status.h"

namespace korvelt {

// Prints SN curves: their lines, and how they are corrected for the thickness.
Status EFPSNC(const std::vector<std::string>& names);

}  // namespace korvelt

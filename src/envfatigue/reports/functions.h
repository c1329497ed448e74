#pragma once

#include <string>

#include "base/status.h"

namespace korvelt {

// Prints a wave spreading function: a power of cosine for directions `spacing` degrees apart.
Status EFPSPR(const std::string& name, double spacing);

}  // namespace korvelt

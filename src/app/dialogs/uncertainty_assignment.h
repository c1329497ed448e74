#pragma once

#include <string_view>

#include "base/call_registry.h"

namespace korvelt {

// "Assign Uncertainty Value" and "Assign Safety Level"
Answer SDVASX(std::string_view action);

}  // namespace korvelt

#pragma once

#include <string_view>

#include "base/call_registry.h"

namespace korvelt {

// "Define Uncertainty"
Answer SDPDFX(std::string_view action);

}  // namespace korvelt

#pragma once

#include <string_view>

namespace korvelt {

// "Define Uncertainty"
int SDPDFX(std::string_view action);

}  // namespace korvelt

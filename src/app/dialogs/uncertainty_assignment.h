#pragma once

#include <string_view>

namespace korvelt {

// "Assign Uncertainty Value" and "Assign Safety Level"
int SDVASX(std::string_view action);

}  // namespace korvelt

// Settings that a frame model brings with it. A model without one gets its usual value, without a
// message.
#pragma once

#include <string_view>
#include <vector>

namespace korvelt {

int frameInteger(std::string_view key);
double frameReal(std::string_view key);
std::vector<double> frameReals(std::string_view key);

}  // namespace korvelt

// Lines of the box of texts in a graph.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// A label, and a value behind it.
std::string labelledText(std::string_view label, std::string_view value);
std::string labelledText(std::string_view label, double value);

}  // namespace korvelt

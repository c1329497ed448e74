// Texts in graphs.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// A line of the box beside a graph: a label, and a value behind it.
std::string labelledText(std::string_view label, std::string_view value);
std::string labelledText(std::string_view label, double value);

// The studied parameters and their values in a step of the current result, such as "Time = 12.5".
// Blank without a study.
std::string stepText(int step, std::string_view equals, std::string_view between);

}  // namespace korvelt

// Texts in graphs.
#pragma once

#include <string>
#include <string_view>

#include "engine/results/result_parts.h"

namespace korvelt {

// A line of the box beside a graph: a label, and a value behind it.
std::string labelledText(std::string_view label, std::string_view value);
std::string labelledText(std::string_view label, double value);

// The studied parameters and their values in a step of a result, such as "Time = 12.5".
// Blank without a study.
std::string stepText(const StoredResult& result, std::string_view equals, std::string_view between);

}  // namespace korvelt

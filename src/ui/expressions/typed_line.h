// A line as it was typed. Code: typed_line.cpp
#pragma once

#include <string_view>

namespace korvelt {

// Cuts a line into the token queue. Expressions between "$" signs and shell lines after "!" act at
// once. An expression that fails drops the rest of the line and counts as a word that is refused.
void QuTokenLine(std::string_view line);

}  // namespace korvelt

// A line as it was typed. Code: typed_line.cpp
#pragma once

#include <string_view>

namespace korvelt {

// Cuts a line into the token queue. Shell lines after "!" act at once, expressions between "$"
// signs when their turn comes (line/commands.cpp).
void QuTokenLine(std::string_view line);

}  // namespace korvelt

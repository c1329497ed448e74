// Values in ini files: lines KEY=value under headings [Section], letter case ignored.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace korvelt {

// The value of a key. A bare file name is looked for in the home directory, then in /etc.
std::optional<std::string> iniValue(std::string_view file, std::string_view section,
                                    std::string_view key);

}  // namespace korvelt

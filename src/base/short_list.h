#pragma once

#include <algorithm>
#include <string>
#include <vector>

namespace korvelt {

// For messages about many: "W1 W2 W3 W4 W5 W6 and 94 more".
inline std::string shortList(const std::vector<std::string>& names) {
  constexpr std::size_t most = 6;
  std::string list;
  for (std::size_t i = 0; i < std::min(names.size(), most); ++i)
    list += (i == 0 ? "" : " ") + names[i];
  if (names.size() > most) list += " and " + std::to_string(names.size() - most) + " more";
  return list;
}

}  // namespace korvelt

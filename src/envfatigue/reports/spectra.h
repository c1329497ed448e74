#pragma once

#include <string>
#include <vector>

namespace korvelt {

// Print wave spectra and the functions of earthquakes. All return 0, also when the user has stopped
// the listing, or 1 after a message.

// The parameters of wave spectra, in a table for each type.
[[nodiscard]] int EFPWSP(const std::vector<std::string>& names);

// The points of functions. What they are stands in the title: "wave spectrum".
[[nodiscard]] int EFPRSP(const std::vector<std::string>& names, const std::string& what);

// Earthquake damping: a constant or the points of a function.
[[nodiscard]] int EFPDMP(const std::vector<std::string>& names);

}  // namespace korvelt

#pragma once

#include <string_view>

namespace korvelt {

// Begins the listing of a table that was just defined: activates it and writes what its columns
// mean, then their headings. 0 or the status of the table.
[[nodiscard]] int startListing(std::string_view table);

// How a report ends: 0, also when the user has stopped it; 1 after a recorded error of `routine`.
[[nodiscard]] int endOfReport(std::string_view routine, int status);

}  // namespace korvelt

#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

// Begins the listing of a table that was just defined: activates it and writes what its columns
// mean, then their headings. 0 or the status of the table. The screen has no header with the name
// of what is printed: the lines `onScreen` tell it there.
[[nodiscard]] int startListing(std::string_view table,
                               const std::vector<std::string>& onScreen = {});
void tellOnScreen(const std::vector<std::string>& lines);

// How a report ends: 0, also when the user has stopped it; 1 after a recorded error of `routine`.
[[nodiscard]] int endOfReport(std::string_view routine, int status);

}  // namespace korvelt

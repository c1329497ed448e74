// Large letters for the title page.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

// A text in letters of seven lines, made of stars. Each letter has two blank columns before it;
// characters without a shape are left out, and letters that would pass `width` columns.
std::vector<std::string> blockLetters(std::string_view text, int width);

// The suite's name in ten lines of 67 columns.
const std::vector<std::string>& suiteLetters();

}  // namespace korvelt

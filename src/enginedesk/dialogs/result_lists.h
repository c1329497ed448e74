// What menus and lists offer of the current result.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

// The distributions that displays can show.
std::vector<std::string> shownDistributions();

// Fills "ResParStu" or "ResPa2Stu" with the values of a parameter study. They also tell the menus
// which prints and displays of the result there are.
void offerStudyValues(std::string_view ident);

}  // namespace korvelt

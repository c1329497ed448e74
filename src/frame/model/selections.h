// Selections of joints and members of the current superelement.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/status.h"

namespace korvelt {

// The joints or members that a selector stands for: "ALL", blank or "CURRENT" for the current
// selection, or the name of one or of a set. None for an unknown name.
std::vector<int> SELJFS(std::string_view selector);
std::vector<int> SELMFS(std::string_view selector);

// The names of all sets but the current selection.
std::vector<std::string> SELJSN();
std::vector<std::string> SELMSN();

// Make what a selector stands for the current selection. Fail when it stands for nothing.
Status SELJNT(std::string_view selector);
Status SELMEM(std::string_view selector);

}  // namespace korvelt

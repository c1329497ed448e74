// The names by which people type the coordinates and inputs of a variable, such as X-2 and X-Mean.
// They follow from its definition.
#pragma once

#include <string_view>

namespace korvelt {

void nameParts(int variable);
void unnameParts(int variable);
void renameParts(int variable, std::string_view oldName, std::string_view newName);

}  // namespace korvelt

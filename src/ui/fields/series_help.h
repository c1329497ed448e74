// The help texts ("??") of the fields that are changed by operations. Code: series_help.cpp
#pragma once

#include <string_view>

#include "ui/items/attributes.h"

namespace korvelt {

void showMultiListHelp(std::string_view defaultAction, bool isActionRequired);
void showMatrixHelp(std::size_t columns);
// The lines about the actions of a table that the pattern matches.
void showMatrixActions(std::string_view pattern);
// The operations of a Selection; without a title only these.
void showSelectionHelp(std::string_view title, const Strings& operations,
                       std::string_view defaultOperation);

}  // namespace korvelt

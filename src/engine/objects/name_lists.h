// The names that dialogs offer: objects of a kind, their coordinates and inputs, function options.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/basis/finding.h"

namespace korvelt {

// The names in a list, in alphabetic order. Lists are known by texts such as "VarDis1D": the table
// in name_lists.cpp has them all. One that does not exist is reported and empty.
std::vector<std::string> PIFLNA(std::string_view list);

// The names of the function options that a function or a function variable has, or the entries in
// the menu of one of them. -2, without a message: there is no such object or option.
[[nodiscard]] int PIFLFO(ModelObject owner, std::string_view name,
                         std::vector<std::string>& options);
[[nodiscard]] int PIFLFO(ModelObject owner, std::string_view name, std::string_view option,
                         std::vector<std::string>& entries);

}  // namespace korvelt

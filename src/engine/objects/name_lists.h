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

// The next name in a list, from where this one stands or would stand; after the last comes the
// first. Blank when the list is empty.
std::string nextInList(std::string_view list, std::string_view name);

// The name in a list that equals this one in any letter case, spelled as in the list; blank when
// the list does not have it. Costs the same in a large model.
std::string nameInList(std::string_view list, std::string_view name);

// The lists that a variable or an event is in now, with its parts, and the name of one of these
// entries.
struct ListEntry {
  std::string_view list;
  std::string name;
};
std::vector<ListEntry> listsWith(ModelObject kind, int record);

// The names of the function options that a function or a function variable has, or the entries in
// the menu of one of them. False: there is no such object or option.
[[nodiscard]] bool PIFLFO(ModelObject owner, std::string_view name,
                          std::vector<std::string>& options);
[[nodiscard]] bool PIFLFO(ModelObject owner, std::string_view name, std::string_view option,
                          std::vector<std::string>& entries);

}  // namespace korvelt

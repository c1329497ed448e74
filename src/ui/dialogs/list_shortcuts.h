// What the application can tell about a named list (DefineList) without filling it. A list that
// grows with the model gets a shortcut, so that a command costs the same in a large model: after a
// change the list is filled again only when somebody looks at its values, for an abbreviation, a
// pattern, "?" or a window. A module files its shortcuts beside its callbacks, by the list's Ident:
//
//   fileListShortcut("FAPall", {.any = [] { return hasPoints(); }, .find = pointName});
//
// A list can also follow tables of the model: whatever command makes, deletes or renames a record
// there, the list is refreshed. Dialogs then need not name it in UpdateList.
//
//   fileListTables("ResAll", {"RESULT"});
//
// Code: list_shortcuts.cpp
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

struct ListShortcut {
  // Whether the list has a value. Stops at the first one, and never walks a large table to say no.
  std::function<bool()> any;
  // The value that a whole name stands for in any letter case, spelled as in the list; nothing when
  // the list does not have it. In a list of numbers, another one may stand for it: 225 for -135.
  std::function<std::optional<std::string>(std::string_view name)> find;
};
void fileListShortcut(std::string_view ident, ListShortcut shortcut);

// The shortcut of a list; nullptr when it has none.
const ListShortcut* shortcutOf(std::string_view ident);

void fileListTables(std::string_view ident, std::vector<std::string> tables);

// What tells that a table which the list follows has other records than before, or other names: how
// many there are, the newest one, and how often their keys have changed.
std::vector<int> followedRecords(std::string_view ident);

}  // namespace korvelt

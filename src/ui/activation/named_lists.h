// A named list (DefineList) holds values that several dialogs offer: all fatigue points, all SN
// curves. The application's fill callback gives them when they are first needed and again after a
// callback that changes them: the list follows a table (dialogs/list_shortcuts.h), the item names
// it in UpdateList, or the callback writes the integer 1 under the list's Ident. While a list has
// values, the application flag with the list's Ident is raised, so that menus can ask for it in
// IfFlag.
//
// A list with a shortcut (dialogs/list_shortcuts.h) is only marked as stale then, and filled when
// somebody looks at its values.
//
// Items that show lists (list_item.h, input_field.cpp) ask here by the lists' Idents and keep no
// copies. Their VecAiToItem runs whenever one of their lists has changed. activation.cpp refreshes
// lists after callbacks.
// Code: named_lists.cpp
#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

// Makes a DefineList item; only fields/item_factory.cpp calls this.
std::unique_ptr<Item> makeNamedList();

// Makes `root` the place where named lists are looked for; forgets those of another tree.
void ListSetRoot(Item& root);

// The list with this Ident, nothing when there is none.
Item* ListFind(std::string_view ident);

// The values of one list; empty for an unknown one. Fills the list when that has to be done, as the
// next one does.
const Strings& ListValues(std::string_view ident);

// The values of several lists in the order of the names, sorted when all are lists of names. They
// stay until one of these lists changes.
const Strings& ListJoinValues(const Strings& idents);

// The same questions as far as shortcuts can answer them: whether the lists have a value, which one
// a whole name stands for, and those of some values that the lists have, in their order.
bool ListHasValues(const Strings& idents);
std::optional<std::string> ListFindName(const Strings& idents, std::string_view name);
Strings ListInOrder(const Strings& idents, const std::set<std::string>& values);

// The value that a whole name stands for: spelled just so, or else in another letter case.
std::optional<std::string> nameAmong(const Strings& values, std::string_view name);

// The place of the name that a text abbreviates, or a status of abbreviatedName. The whole name of
// something that can't be chosen here is no abbreviation: some other list offers both.
int abbreviatedAmong(const Strings& names, std::string_view text);

// Those of a list that are among the wanted ones, in its order.
Strings valuesAmong(const Strings& list, const std::set<std::string>& wanted);

// From now on the item is told when one of these lists has changed.
void ListAddUser(Item& item, const Strings& idents);
void ListRemoveUser(const Item& item);

// Prepares those of the lists that are new: fills them, or raises the flag when there is a
// shortcut.
void ListFillNamed(const Strings& idents);
// The same for all lists that some item asks for in IfFlag or IfAppState.
void ListFillAll();

// A command that failed has changed the model, or was undone: all lists follow.
void ListRefreshAll();

// Refreshes the lists that the item's UpdateList or the last callback names, and those that follow
// a table with other records than before. True when there was one: the values of items that show it
// may have changed.
bool ListRefreshAfter(const Item& item);

}  // namespace korvelt

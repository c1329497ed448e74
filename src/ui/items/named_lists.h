// A named list (DefineList) holds values that several dialogs offer: all fatigue points, all SN
// curves. The application's fill callback gives them when they are first needed and again after a
// callback that changes them: the item names the list in UpdateList, or the callback writes the
// integer 1 under the list's Ident. While a list has values, the application flag with the list's
// Ident is raised, so that menus can ask for it in IfFlag.
//
// Items that show lists (list_item.h, input_field.cpp) ask here by the lists' Idents. Their
// VecAiToItem runs whenever one of their lists was filled. activation.cpp refreshes lists after
// callbacks.
// Code: named_lists.cpp
#pragma once

#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

// Makes `root` the place where named lists are looked for; forgets those of another tree.
void ListSetRoot(Item& root);

// The list with this Ident, nothing when there is none.
Item* ListFind(std::string_view ident);

// The values of one list; empty for an unknown one.
const Strings& ListValues(std::string_view ident);

// The values of several lists in the order of the names, sorted when all are lists of names.
Strings ListJoinValues(const Strings& idents);

// From now on the item is told when one of these lists was filled.
void ListAddUser(Item& item, const Strings& idents);
void ListRemoveUser(const Item& item);

// Remembers flags that an item asks for in IfFlag; the lists behind them are filled at the start.
void ListCollectFlag(const Strings& flags);

// Fills those of the lists that were never filled.
void ListFillNamed(const Strings& idents);
void ListFillAll();

// Fills the lists that the item's UpdateList or the last callback names. True when there was one:
// the dialog values are then gone.
bool ListRefreshAfter(const Item& item);

}  // namespace korvelt

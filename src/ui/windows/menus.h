// The menus of the main window. Code: menus.cpp
#pragma once

#include <vector>

#include "platform/desktop.h"
#include "ui/items/item.h"

namespace korvelt {

// The entries of a menu that apply now; those that lack something to work on are greyed.
std::vector<MenuEntry> menuEntries(Item& menu);

}  // namespace korvelt

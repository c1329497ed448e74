// The root of the tree of items, with what belongs to the tree as a whole.
// Code: root.cpp
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "ui/items/item.h"

namespace korvelt {

class Root : public Item {
 public:
  Root() : Item(ItemType::Root) {}

  std::string application;  // the name in front of the description
  Item* mainWindow = nullptr;
  Item* menuBar = nullptr;   // where every command starts
  Item* startup = nullptr;   // the TalvoDbs or TalvoJnl item, when the description has one
  Item* exitItem = nullptr;  // the last button that was given Exit

  // The dialogs that RefCopy has placed, under the names of their blocks.
  std::vector<std::pair<std::string, Item*>> dialogs;
};

// The root of the tree that `item` stands in; nothing while the item stands in none.
Root* rootOf(Item& item);

// Files a dialog under a name; the dialog that a callback asks for with "OpenDialog" or
// "UpdateDialog" is found by it. The first one filed under a name counts.
void DialogRegister(std::string_view name, Item& dialog);
Item* DialogFind(Root& root, std::string_view name);

}  // namespace korvelt

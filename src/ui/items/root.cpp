#include "ui/items/root.h"

#include <algorithm>

#include "ui/items/item_queries.h"

namespace korvelt {

Root* rootOf(Item& item) { return dynamic_cast<Root*>(&QuItemTop(item)); }

void DialogRegister(std::string_view name, Item& dialog) {
  Root* root = rootOf(dialog);
  if (dialog.type != ItemType::DialogBox || !root) return;
  const auto filed = std::find_if(root->dialogs.begin(), root->dialogs.end(),
                                  [&](const auto& entry) { return entry.second == &dialog; });
  if (filed != root->dialogs.end())
    filed->first = name;
  else
    root->dialogs.emplace_back(name, &dialog);
}

Item* DialogFind(Root& root, std::string_view name) {
  for (const auto& [filed, dialog] : root.dialogs)
    if (filed == name) return dialog;
  return nullptr;
}

}  // namespace korvelt

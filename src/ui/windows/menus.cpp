#include "ui/windows/menus.h"

#include "base/text.h"
#include "ui/items/conditions.h"
#include "ui/windows/actions.h"
#include "ui/windows/button_text.h"

namespace korvelt {
namespace {

MenuEntry entryFor(Item& item) {
  MenuEntry entry{.label = buttonText(item), .enabled = QuItemShown(item)};
  switch (item.type) {
    case ItemType::PullDown:
      entry.entries = [&item] {
        if (!item.updateCallback.empty()) act(item);
        return menuEntries(item);
      };
      break;
    case ItemType::ToggleButton:
      entry.checked = item.value() == "On";
      entry.run = [&item] {
        item.setValue(item.value() == "On" ? "Off" : "On");
        act(item);
      };
      break;
    default:
      entry.run = [&item] { press(item); };
  }
  return entry;
}

bool isMenuEntry(const Item& item) {
  return item.type == ItemType::MenuButton || item.type == ItemType::PullDown ||
         item.type == ItemType::PushButton || item.type == ItemType::ToggleButton;
}

}  // namespace

std::vector<MenuEntry> menuEntries(Item& menu) {
  std::vector<MenuEntry> entries;
  bool isSeparated = false;  // a line stands only between two entries
  for (const auto& child : menu.children()) {
    if (child->type == ItemType::Separator) isSeparated = !entries.empty();
    if (!isMenuEntry(*child) || !QuItemEnabled(*child)) continue;
    if (std::exchange(isSeparated, false)) entries.push_back({});
    entries.push_back(entryFor(*child));
  }
  return entries;
}

}  // namespace korvelt

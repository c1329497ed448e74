#include "ui/items/offered_items.h"

#include <algorithm>

#include "base/keywords.h"
#include "base/text_list.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/tokens/words.h"

namespace korvelt {
namespace {

// A button in a menu that opens a dialog; the dialog's label is the one that is typed.
bool standsForItsDialog(const Item& child, bool inDialog) {
  return (child.type == ItemType::PushButton && !inDialog) ||
         (child.type == ItemType::MenuButton && child.firstChild());
}

bool isTransparentAlternative(const Item& item) {
  return item.transparent &&
         (item.type == ItemType::RadioButton || item.type == ItemType::OptionButton);
}

// Whether the children of this item are chosen by word.
bool offersItsChildren(const Item* item) {
  return item && (item->select || item->type == ItemType::FixedMenu ||
                  item->type == ItemType::MenuBar || item->type == ItemType::PullDown);
}

// OK and Apply end a dialog; nobody types them.
bool endsDialog(const Item& button) {
  const std::string_view label = CsTrim(button.name());
  return CsEqualNc(label, "OK") || CsEqualNc(label, "Apply");
}

}  // namespace

std::vector<Item*> offeredItems(Item& menu, bool transparentToo) {
  const bool inDialog = QuItemDialog(menu) != nullptr;
  std::vector<Item*> offered;
  for (const auto& child : menu.children()) {
    Item* item = standsForItsDialog(*child, inDialog) && child->firstChild() ? child->firstChild()
                                                                             : child.get();
    if (!item->name().empty() && QuItemSelectable(*item) &&
        (transparentToo || !isTransparentAlternative(*item)))
      offered.push_back(item);
  }
  return offered;
}

Strings QuItemMatch(Item& menu, std::string_view word) {
  Strings words;
  for (const Item* item : offeredItems(menu)) words.push_back(QuWordUpper(item->name()));
  words = QuWordList(word, words);
  if (menu.type != ItemType::MenuBar) CsSortNat(words);
  return words;
}

bool QuItemSelectable(Item& item) {
  if (!QuItemShown(item)) return false;
  switch (item.type) {
    case ItemType::Separator:
    case ItemType::FinalButtons:
      return false;
    case ItemType::DialogBox:
      return !item.graphics;
    case ItemType::Label:
      return item.line && (item.select || offersItsChildren(item.parent()));
    case ItemType::PushButton:
      if (QuItemDialog(item))
        return !endsDialog(item) && (!item.graphics || item.line) &&
               offersItsChildren(item.parent());
      [[fallthrough]];
    case ItemType::MenuButton:
    case ItemType::PullDown:
      return !item.graphics && offersItsChildren(item.parent());
    default:
      return true;
  }
}

Item* QuItemFirstSelectable(Item& item) {
  for (const auto& child : item.children())
    if (QuItemSelectable(*child)) return child.get();
  return nullptr;
}

Item* QuItemChildByLabel(Item& item, std::string_view text, bool transparentToo) {
  const std::string word = QuWordUpper(text);
  for (Item* child : offeredItems(item, transparentToo))
    if (QuWordUpper(child->name()) == word) return child;
  return nullptr;
}

}  // namespace korvelt

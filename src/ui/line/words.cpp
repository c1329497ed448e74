#include "ui/line/words.h"

#include <algorithm>

#include "base/keywords.h"
#include "base/text.h"
#include "base/text_list.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"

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

std::string QuWordNorm(std::string_view label) {
  std::string word(CsTrim(label));
  std::replace(word.begin(), word.end(), ' ', '-');
  return word;
}

std::string QuWordUpper(std::string_view label) { return CsUpper(QuWordNorm(label)); }

Strings QuWordList(std::string_view pattern, const Strings& names) {
  if (pattern.empty()) return names;
  Strings matching;
  for (const std::string& name : names)
    if (CsMatch(name, pattern)) matching.push_back(name);
  return matching;
}

void QuWordListShow(const Strings& names, std::string_view pattern) {
  if (names.empty() && !pattern.empty())
    QuHelpLine("There is no item matching or starting with: " + std::string(pattern));
  else
    QuMsgColumns(names);
}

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

}  // namespace korvelt

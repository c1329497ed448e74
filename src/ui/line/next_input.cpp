#include "ui/line/next_input.h"

#include <algorithm>

#include "ui/dialogs/activation.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/line/words.h"

namespace korvelt {
namespace {

// Whether one child is chosen, so that the others are not asked after it.
bool holdsAlternatives(const Item& item) {
  return item.type == ItemType::OptionMenu || item.type == ItemType::RadioBox || item.select;
}

// Whether `item` itself is what waits for a word, not its first field.
bool waitsForChoice(const Item& item) {
  return item.select && (isDialog(item) || item.type == ItemType::OptionButton ||
                         item.type == ItemType::RadioButton);
}

Item* selectableSiblingAfter(Item& item) {
  for (Item* next = item.nextSibling(); next; next = next->nextSibling())
    if (QuItemSelectable(*next)) return next;
  return nullptr;
}

// The buttons of a dialog in their order, without those of a Selection.
std::vector<Item*> buttonsOf(Item& dialog) {
  std::vector<Item*> buttons;
  for (Item* item = dialog.firstChild(); item; item = QuItemNextInDialog(*item))
    if (item->type == ItemType::PushButton && !QuItemSelection(*item)) buttons.push_back(item);
  return buttons;
}

// The button that ends the dialog or leads on to another one, when all fields have been asked.
// `item` is the last one that is done.
Item* endOfDialog(Item& dialog, const Item& item) {
  const std::vector<Item*> buttons = buttonsOf(dialog);
  const auto last = std::find(buttons.begin(), buttons.end(), &item);
  for (auto each = last == buttons.end() ? buttons.begin() : last + 1; each != buttons.end();
       ++each) {
    const Item* inside = (*each)->firstChild();
    if (!(*each)->line && inside && isDialog(*inside) && QuItemShown(*inside)) return *each;
  }
  for (Item* button : buttons)
    if (button->returnKey) {
      if (button != &item) return button;
      break;
    }
  Item* shortest = nullptr;
  std::size_t length = 0;
  for (Item* button : buttons) {
    if (button->acceptCallback.empty() || button->line || button->graphics) continue;
    const std::size_t size = QuCbkActionTxt(*button, CallbackKind::Accept).size();
    if (shortest && size >= length) continue;
    shortest = button;
    length = size;
  }
  return shortest != &item ? shortest : nullptr;
}

}  // namespace

Item* QuItemNextDefault(Item& item) {
  Item* dialog = QuItemDialog(item);
  if (!dialog) return QuItemFirstSelectable(item);
  if (waitsForChoice(item)) return &item;
  if (item.type != ItemType::Selection)
    if (Item* child = QuItemFirstSelectable(item)) return child;

  for (Item* node = &item; node != dialog;) {
    Item* parent = node->parent();
    if (!holdsAlternatives(*parent))
      if (Item* next = selectableSiblingAfter(*node)) return next;
    node = parent;
    if (node->type == ItemType::Selection) return node;
  }
  Item* end = endOfDialog(*dialog, item);
  // Behind the fields that an AttDialogBox adds, the dialog around it goes on.
  while (!end && dialog->type == ItemType::AttDialogBox && QuItemDialog(*dialog->parent())) {
    Item& button = *dialog->parent();
    dialog = QuItemDialog(button);
    end = endOfDialog(*dialog, button);
  }
  return end;
}

}  // namespace korvelt

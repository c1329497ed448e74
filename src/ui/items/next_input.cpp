#include "ui/items/next_input.h"

#include <algorithm>

#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/items/offered_items.h"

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

// The buttons of a dialog in their order, without those of a Selection and of pages that are not
// chosen.
std::vector<Item*> buttonsOf(Item& dialog) {
  std::vector<Item*> buttons;
  for (Item* item = dialog.firstChild(); item; item = QuItemNextInDialog(*item))
    if (item->type == ItemType::PushButton && !QuItemSelection(*item) && isOnChosenPath(*item))
      buttons.push_back(item);
  return buttons;
}

bool opensDialog(const Item* button) {
  const Item* inside = button->firstChild();
  return !button->line && inside && isDialog(*inside) && QuItemShown(*inside);
}

// The button that accepts the dialog as a whole: one with a purpose of its own adds that to the
// action text, "OK" adds nothing.
Item* acceptingButton(std::vector<Item*> buttons) {
  std::erase_if(buttons, [](const Item* button) {
    return button->acceptCallback.empty() || button->line || button->graphics;
  });
  const auto shortest = std::ranges::min_element(buttons, {}, [](const Item* button) {
    return QuCbkActionTxt(*button, CallbackKind::Accept).size();
  });
  return shortest == buttons.end() ? nullptr : *shortest;
}

// The button that ends the dialog or leads on to another one, when all fields have been asked.
// `done` is the last item that is done, perhaps a button itself.
Item* endOfDialog(Item& dialog, const Item& done) {
  const std::vector<Item*> buttons = buttonsOf(dialog);
  const auto pressed = std::ranges::find(buttons, &done);
  const auto left = pressed == buttons.end() ? buttons.begin() : pressed + 1;
  const auto onward = std::find_if(left, buttons.end(), opensDialog);
  if (onward != buttons.end()) return *onward;

  const auto marked = std::ranges::find(buttons, true, &Item::returnKey);
  if (marked != buttons.end() && *marked != &done) return *marked;
  Item* accepting = acceptingButton(buttons);
  return accepting == &done ? nullptr : accepting;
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

#include "ui/items/item_queries.h"

#include <algorithm>

#include "ui/items/conditions.h"

namespace korvelt {
namespace {

// The item itself or the nearest one above it that passes the test.
template <class Node, class Test>
Node* nearest(Node& item, Test test) {
  for (Node* node = &item; node; node = node->parent())
    if (test(*node)) return node;
  return nullptr;
}

bool hasIdent(const Item& item, std::string_view ident) {
  if (item.type == ItemType::InputField) return item.key() == ident && !ident.empty();
  return std::find(item.ident.begin(), item.ident.end(), ident) != item.ident.end();
}

}  // namespace

bool isDialog(const Item& item) {
  return item.type == ItemType::DialogBox || item.type == ItemType::AttDialogBox;
}

Item& QuItemTop(Item& item) {
  Item* top = &item;
  while (top->parent()) top = top->parent();
  return *top;
}

Item* QuItemDialogBox(Item& item) {
  return nearest(item, [](const Item& node) { return node.type == ItemType::DialogBox; });
}

Item* QuItemDialog(Item& item) { return nearest(item, isDialog); }
const Item* QuItemDialog(const Item& item) { return nearest(item, isDialog); }

Item* QuItemSelection(Item& item) {
  return nearest(item, [](const Item& node) { return node.type == ItemType::Selection; });
}

bool QuItemIsBelow(const Item& item, const Item& other) {
  for (const Item* node = item.parent(); node; node = node->parent())
    if (node == &other) return true;
  return false;
}

std::string QuCbkActionTxt(const Item& item, CallbackKind kind) {
  constexpr std::string_view endings[] = {"+Hlp", "+Acc", "+Upd", "+Fil", "+Pck"};
  std::string text;
  for (const Item* each = &item; each; each = each->parent()) text.insert(0, each->actionText);
  text += endings[static_cast<int>(kind)];
  return text;
}

Item* QuItemFindIdent(Item& item, std::string_view ident) {
  for (Item* each = item.firstChild(); each; each = QuItemNextInDialog(*each))
    if (hasIdent(*each, ident)) return each;
  return nullptr;
}

Item* QuItemNextInDialog(Item& item) {
  for (const auto& child : item.children())
    if (!isDialog(*child)) return child.get();
  for (Item* node = &item; node && !isDialog(*node); node = node->parent())
    for (Item* next = node->nextSibling(); next; next = next->nextSibling())
      if (!isDialog(*next)) return next;
  return nullptr;
}

Item* QuItemFirstShownChild(Item& item) {
  for (const auto& child : item.children())
    if (QuItemShown(*child)) return child.get();
  return nullptr;
}

}  // namespace korvelt

#include <utility>

#include "ui/activation/named_lists.h"
#include "ui/fields/item_factory.h"
#include "ui/fields/item_kinds.h"

namespace korvelt {
namespace {

std::unique_ptr<Item> make(ItemType type, ValueType valueType) {
  switch (type) {
    case ItemType::DefineList:
      return makeNamedList();
    case ItemType::InputField:
      return makeInputField(valueType);
    case ItemType::TextEdit:
      return makeTextEdit();
    case ItemType::ToggleButton:
      return makeToggleButton();
    case ItemType::RadioBox:
      return makeRadioBox();
    case ItemType::OptionMenu:
      return makeOptionMenu();
    case ItemType::ListBox:
      return makeListBox();
    case ItemType::MListBox:
      return makeMListBox();
    case ItemType::PFListBox:
      return makePFListBox();
    case ItemType::Matrix:
      return makeMatrix();
    case ItemType::Selection:
      return makeSelection();
    default:
      return makeContainer(type);
  }
}

}  // namespace

Item& QuMenuItemNew(Item& parent, ItemType type, ValueType valueType) {
  return parent.append(make(type, valueType));
}

std::unique_ptr<Item> QuItemNewDetached(Item& owner, ItemType type, ValueType valueType) {
  std::unique_ptr<Item> item = make(type, valueType);
  owner.keepHidden(*item);
  QuItemCopyConditions(owner, *item);
  return item;
}

Item& QuMenuItemCopy(const Item& item, Item& parent) { return parent.append(item.copy()); }

void QuItemCopyConditions(const Item& from, Item& to) {
  to.ifState = from.ifState;
  to.ifAppState = from.ifAppState;
  to.ifFlag = from.ifFlag;
}

}  // namespace korvelt

// Makes items of every kind. Code: item_factory.cpp
#pragma once

#include <memory>

#include "ui/items/item.h"

namespace korvelt {

// Makes an item as the last child of `parent`. The value type matters for input fields only.
Item& QuMenuItemNew(Item& parent, ItemType type, ValueType valueType = ValueType::Text);

// Makes an item that `owner` keeps for itself, with the owner's conditions.
std::unique_ptr<Item> QuItemNewDetached(Item& owner, ItemType type,
                                        ValueType valueType = ValueType::Text);

// Copies an item without its children as the last child of `parent`.
Item& QuMenuItemCopy(const Item& item, Item& parent);

// Gives `to` the conditions IfState, IfAppState and IfFlag of `from`.
void QuItemCopyConditions(const Item& from, Item& to);

}  // namespace korvelt

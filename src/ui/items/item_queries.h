// Questions about the place of an item in the tree. Whether an item applies is asked in
// conditions.h; which items a person can reach with typed words, in offered_items.h.
// Code: item_queries.cpp
#pragma once

#include <string>
#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

// A DialogBox or an AttDialogBox.
bool isDialog(const Item& item);

// The root of the tree.
Item& QuItemTop(Item& item);

// The item itself or the nearest one above it that is a dialog: of the first only a DialogBox, of
// the second an AttDialogBox as well.
Item* QuItemDialogBox(Item& item);
Item* QuItemDialog(Item& item);
const Item* QuItemDialog(const Item& item);

// The item itself or the nearest one above it that is a Selection.
Item* QuItemSelection(Item& item);

// Whether `other` stands above the item.
bool QuItemIsBelow(const Item& item, const Item& other);

// What a callback of the item gets: the action texts of the item and of all items above it, then
// "+Acc", "+Upd" ...
enum class CallbackKind { Help, Accept, Update, Fill, Pick };
std::string QuCbkActionTxt(const Item& item, CallbackKind kind);

// The first item below `item`, without leaving its dialog, that has this Ident.
Item* QuItemFindIdent(Item& item, std::string_view ident);

// Walks through the items of a dialog in the order in which they stand in the description; a dialog
// inside the dialog is passed as one item. Nothing at the end.
Item* QuItemNextInDialog(Item& item);

// The first child that applies now.
Item* QuItemFirstShownChild(Item& item);

}  // namespace korvelt

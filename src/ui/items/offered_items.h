// The items that a typed word can choose now; the words themselves: tokens/words.h.
// Code: offered_items.cpp
#pragma once

#include <string_view>
#include <vector>

#include "ui/items/item.h"

namespace korvelt {

// What can be chosen in a menu by its label now. Outside dialogs a dialog stands for the button
// that opens it. A transparent alternative is chosen by typing its value, so it counts only on
// demand.
std::vector<Item*> offeredItems(Item& menu, bool transparentToo = false);

// The words of those of them that match, all without a word.
Strings QuItemMatch(Item& menu, std::string_view word);

// Whether an item can be chosen in line mode now; the first such child.
bool QuItemSelectable(Item& item);
Item* QuItemFirstSelectable(Item& item);

// The child that a typed word names exactly (blanks count as hyphens, case is ignored), among those
// that can be chosen in line mode.
Item* QuItemChildByLabel(Item& item, std::string_view text, bool transparentToo = false);

}  // namespace korvelt

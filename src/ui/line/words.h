// How a typed word finds its item. A word stands for a label when it abbreviates it hyphen by
// hyphen ("PR-AN" for "Print Analysis"), or matches it with the wildcards "*" and "&"; case is
// ignored. Code: words.cpp
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/items/item.h"

namespace korvelt {

// A label as a word that can be typed: trimmed, blanks as "-".
std::string QuWordNorm(std::string_view label);
std::string QuWordUpper(std::string_view label);

// The names that match the pattern, all without one, in their order.
Strings QuWordList(std::string_view pattern, const Strings& names);

// Adds the names in columns to the pending message, or that nothing matches the pattern.
void QuWordListShow(const Strings& names, std::string_view pattern);

// What can be chosen in a menu by its label now. Outside dialogs a dialog stands for the button
// that opens it. A transparent alternative is chosen by typing its value, so it counts only on
// demand.
std::vector<Item*> offeredItems(Item& menu, bool transparentToo = false);

// The words of those of them that match, all without a word.
Strings QuItemMatch(Item& menu, std::string_view word);

// Whether an item can be chosen in line mode now; the first such child.
bool QuItemSelectable(Item& item);
Item* QuItemFirstSelectable(Item& item);

}  // namespace korvelt

// How items that are entered by choosing one of their children differ from fields.
// Code: command_input.cpp
#pragma once

#include <vector>

#include "ui/items/item.h"

namespace korvelt {

// Whether the next word chooses among the children of the item.
bool choosesChild(const Item& item);

// The alternatives of a RadioBox or OptionMenu that are chosen by typing their value.
std::vector<Item*> transparentAlternatives(Item& menu);

// The field whose value chooses the alternative; nothing when the alternative is chosen by name.
Item* valueOfAlternative(Item& alternative);

// Such a value as it stands in a command: in quotes when it reads like the name of an alternative.
std::string quoteValueAt(Item& menu, const std::string& value);

}  // namespace korvelt

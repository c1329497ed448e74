// One typed word for one item. A menu, a RadioBox and their like choose one of their children by
// it; every other item takes the word itself.
// Code: command_input.cpp
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "ui/items/item.h"
#include "ui/tokens/tokens.h"

namespace korvelt {

InputStep QuTtyMenuItemInput(Item& item, Token& token);

// What ":" enters; of a menu this is the word of its default child.
std::optional<std::string> QuTtyDefault(Item& item);
// The same as the prompt shows it: numbers with their usual digits.
std::string shownDefault(Item& item, const std::string& value);

// Whether the next word chooses among the children of the item.
bool choosesChild(const Item& item);

// The alternatives of a RadioBox or OptionMenu that are chosen by typing their value.
std::vector<Item*> transparentAlternatives(Item& menu);

// The field whose value chooses the alternative; nothing when the alternative is chosen by name.
Item* valueOfAlternative(Item& alternative);

// Such a value as it stands in a command: in quotes when it reads like the name of an alternative.
std::string quoteValueAt(Item& menu, const std::string& value);

}  // namespace korvelt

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

}  // namespace korvelt

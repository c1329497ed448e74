// The order in which a command asks for the items of a dialog. Typed commands go through a dialog
// in this order, and so does the journal, which writes what a window has accepted as a command.
// Code: next_input.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

// The next item that expects input after this one: another field, or the button that ends the
// dialog. Nothing when the command is complete.
Item* QuItemNextDefault(Item& item);

}  // namespace korvelt

// What F1 tells about working with a control, after the help on the item itself.
// Code: control_help.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

// Adds it to the pending message.
void addControlHelp(const Item& item);

}  // namespace korvelt

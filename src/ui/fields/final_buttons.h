// The standard buttons at the foot of a dialog: OK, Apply, Cancel, Close, Update, Reset, Help. A
// FinalButtons item makes them from its Action list and gives them its callbacks, so a description
// names the callbacks first.
// Code: final_buttons.cpp
#pragma once

#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

// Adds buttons by their names; those that are there already stay. Reports each unknown name and
// returns false when there was one.
[[nodiscard]] bool addFinalButtons(Item& buttons, const Strings& names);

}  // namespace korvelt

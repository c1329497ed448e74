// Writes what a person did in a dialog as the line-mode command that repeats it. Called by
// activation.cpp after an accepted action that did not come from line mode.
// Code: dialog_journal.cpp
#pragma once

#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

void QuJnlLogAction(Item& item);

// Adds the typed form of a label and the item's JnlReplace words.
void QuJnlLogLabel(std::string_view label, const Item& item);

}  // namespace korvelt

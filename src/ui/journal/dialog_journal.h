// Writes what a person did in a dialog as the line-mode command that repeats it. Called by
// activation/activation.cpp after an accepted action that did not come from line mode.
// Code: dialog_journal.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

void QuJnlLogAction(Item& item);

}  // namespace korvelt

// A Selection changes a set of selected objects by operations: INCLUDE, EXCLUDE, ONLY, CLEAR ...
// and, for most of them, the objects. It has a button for each operation and one item that takes
// the objects; the application keeps the set itself. line/command_flow.cpp feeds it words and
// calls SelRunAction when the objects are complete; the journal writes what it did.
// Code: selection.cpp
#pragma once

#include "base/call_registry.h"
#include "ui/items/item.h"

namespace korvelt {

// Carries out the operation that was entered.
Answer SelRunAction(Item& selection);

// The same for an operation whose button was pressed in a window: "List" shows its objects.
void showSelected(Item& selection, const Item& button);

// Whether a series of operations in parentheses is open.
bool selectionIsOpen(const Item& selection);

}  // namespace korvelt

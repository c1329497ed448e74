// Picking in a picture: a click there gives a value to the command that is being typed, or to a
// field of the open dialog that the person has worked in last: the one that was chosen last, or
// else the first that takes picks. Code: picks.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

// The dialog opens, or has been accepted and begins anew; an item of it has the focus.
void armFirstPick(Item& dialog);
void armPick(Item& item);

// Arms what the console waits for, if that takes picks, or else again the field of a dialog.
void QuTtyArmPick();

// A click in a picture, in pixels from its lower left corner; `keyboard`: 1 no key was held, 2
// Shift, 3 Ctrl.
void QuGraPointPicked(int x, int y, int keyboard);

}  // namespace korvelt

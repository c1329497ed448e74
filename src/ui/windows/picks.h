// Picking in a picture: a click there gives a value to the field that is armed for it, or to the
// command that is being typed. Code: picks.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

// The item has the focus. When it can take picks, the next one is for it.
void armPick(Item& item);

// Arms what the console waits for, if that takes picks, or else again the field of a dialog.
void QuTtyArmPick();

// A click in a picture, in pixels from its lower left corner; `keyboard`: 1 no key was held, 2
// Shift, 3 Ctrl.
void QuGraPointPicked(int x, int y, int keyboard);

}  // namespace korvelt

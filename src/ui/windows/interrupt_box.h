// Windows while a callback runs: they are painted, and take no input but that of the Interrupt box,
// which stops the callback, and of the Print window's Stop button.
// Code: interrupt_box.cpp
#pragma once

#include "platform/desktop.h"

namespace korvelt {

// After installPrintWindow; `owner` is the main window. From now on the windows stay alive.
void installInterruptBox(Desktop& desktop, Window& owner);

}  // namespace korvelt

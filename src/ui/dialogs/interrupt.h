// The wish of the person to stop what runs. Ctrl-C sets it; long computations ask XSSTOP, which
// costs next to nothing, and end in good order; the input loops clear it and return to the prompt.
// Ctrl-C itself is caught by platform/interrupt.h.
// Code: interrupt.cpp
#pragma once

namespace korvelt {

void QuInterruptSet();
void QuInterruptClear();
bool QuCheckInterrupt();

// For the application: true when the computation shall stop.
bool XSSTOP();

}  // namespace korvelt

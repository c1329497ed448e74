// The wish of the person to stop what runs. Ctrl-C sets it; long computations ask XSSTOP, which
// costs next to nothing, and end in good order; the input loops clear it and return to the prompt.
// Code: interrupt.cpp
#pragma once

namespace korvelt {

// Makes Ctrl-C set the wish instead of ending the program.
void catchInterrupts();

void QuInterruptSet();
void QuInterruptClear();
bool QuCheckInterrupt();

// For the application: true when the computation shall stop.
bool XSSTOP();

}  // namespace korvelt

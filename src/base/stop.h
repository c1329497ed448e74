// The last steps of a run.
#pragma once

namespace korvelt {

// Last step of an orderly exit: nothing more goes to the standard output unit. Returns.
void UTSTOP();

// Ends the process with this exit status; open files are closed on the way.
[[noreturn]] void UTEXIT(int status);

// Prints the note that fatal ends show before they stop.
void WALK();

}  // namespace korvelt

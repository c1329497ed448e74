// The end of the process.
#pragma once

namespace korvelt {

// The one place where the process ends, with this exit code; 0 becomes 1 when the standard output
// could not be written. What must be closed is closed before.
[[noreturn]] void endProcess(int code);

// A test puts a function here that throws instead; returns the one before. nullptr: the real end.
using ProcessEnd = void (*)(int code);
ProcessEnd replaceProcessEnd(ProcessEnd end);

// ---- Orderly

// Last step of an orderly exit: nothing more goes to the standard output unit. Returns.
void UTSTOP();

// Ends the process with this exit status; open files are closed on the way.
[[noreturn]] void UTEXIT(int status);

// ---- In an impossible state

// Closes what is open, in order and without writing to the model, and ends the process with exit
// code 1. The caller has already said what is wrong; messages do it with MSGSYS.
[[noreturn]] void fatalEnd();

// Prints the note that fatal ends show before they stop.
void WALK();

// From here on an exception that nobody catches is a fatal end with a message: usually there is no
// memory left.
void endOnUncaughtExceptions();

}  // namespace korvelt

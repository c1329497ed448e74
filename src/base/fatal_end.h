// The end of a program that has found itself in an impossible state.
#pragma once

namespace korvelt {

// Closes what is open, in order and without writing to the model, and ends the process with exit
// code 1. The caller has already said what is wrong; messages do it with MSGSYS.
[[noreturn]] void fatalEnd();

// From here on an exception that nobody catches is such an end with a message: usually there is no
// memory left.
void endOnUncaughtExceptions();

}  // namespace korvelt

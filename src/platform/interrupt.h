// Ctrl-C asks the running work to stop; it does not kill the program. Long work asks now and then
// whether it should stop, by XSSTOP in base/interrupt.h.
#pragma once

#include <csignal>

namespace korvelt {

// From here on Ctrl-C is remembered. It also ends waitForInput (platform/standard_streams.h).
// Neither does the program die when the reader of its output goes away, such as "| head", or when a
// file reaches the size that the user may have: it learns that it cannot write, and closes the
// model as it should.
void catchInterrupts();

// From here on the program ends in good order when its terminal is closed or another program ends
// it: the running work stops as with Ctrl-C, and no further input is awaited.
void catchEndRequests();
bool endRequested();

// Whether the user pressed Ctrl-C since the last clearInterrupt. Loops ask millions of times.
extern volatile std::sig_atomic_t interruptFlag;
inline bool interruptPending() { return interruptFlag != 0; }
void clearInterrupt();  // a request to end stays

}  // namespace korvelt

// The standard input as the other end of a conversation.
#pragma once

namespace korvelt {

// Whether the next read of standard input finds something there (or its end) and need not wait.
bool inputIsWaiting();

// Waits until there is something to read. False when instead Ctrl-C is pressed, or was since the
// last clearInterrupt (platform/interrupt.h).
bool waitForInput();

}  // namespace korvelt

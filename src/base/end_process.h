// The one place where the process ends.
#pragma once

namespace korvelt {

// Ends the process with this exit code; 0 becomes 1 when the standard output could not be written.
// What must be closed is closed before.
[[noreturn]] void endProcess(int code);

// A test puts a function here that throws instead; returns the one before. nullptr: the real end.
using ProcessEnd = void (*)(int code);
ProcessEnd replaceProcessEnd(ProcessEnd end);

}  // namespace korvelt

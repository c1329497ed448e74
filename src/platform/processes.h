// Starting other programs.
#pragma once

#include <span>
#include <string>

namespace korvelt {

enum class Wait { UntilEnd, No };

struct RunResult {
  bool started = false;
  int exitCode = 0;  // known after Wait::UntilEnd; 128 + signal when a signal ended the program
};

// Starts the program arguments[0] (a path, or a name that is looked up in PATH) with exactly these
// arguments; no shell reads them. While it waits, Ctrl-C reaches only the started program.
RunResult run(std::span<const std::string> arguments, Wait wait);

}  // namespace korvelt

// The input loop of line mode: reads a line from the terminal, a pipe or the parent program, has it
// processed and answers with the next prompt. Called by session.cpp; command files
// (command_files.h) bring their lines to the same QuLineInput. Code: loop.cpp, startup_input.cpp
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// Processes one line and returns the next prompt. A line that ends with a backslash waits for more.
std::string QuLineInput(std::string_view line);

// Start-up dialog, start callback, command file of the command line, then the loop.
[[noreturn]] void QuLineStart();

}  // namespace korvelt

// The input loop of line mode: reads a line from the terminal, a pipe or the parent program, has it
// processed and answers with the next prompt. Between commands it saves the model. Called by
// session.cpp; command files (command_files.h) bring their lines to the same QuLineInput.
// Code: loop.cpp
#pragma once

#include <string>
#include <string_view>

#include "ui/line/startup_input.h"

namespace korvelt {

// Processes one line and returns the next prompt. A line that ends with a backslash waits for more.
std::string QuLineInput(std::string_view line);

// Whether the last line was not carried out to its end; a command file stops there.
bool lineFailed();
// Whether a command waits for the rest of its words.
bool isCommandUnderWay();

// Start-up dialog and session, then the loop.
[[noreturn]] void QuLineStart();

// ---- For the start-up dialog, which asks for its lines itself

// Puts the tokens of a line into the queue; false while the line waits for its continuation.
[[nodiscard]] bool queueLine(std::string_view line);
// Whether this command, as HlvReceiveCommand gives it, says that no other will come. Says so.
bool endsInput(std::string_view command);

// ---- For windows, too

// What follows the start-up dialog: journal, start callback, command file of the command line.
// Returns the prompt.
std::string startSession(StartupAnswer answer);

}  // namespace korvelt

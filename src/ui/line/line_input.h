// What the input loop and the start-up dialog share.
// Code: loop.cpp, startup_input.cpp
#pragma once

#include <string_view>

namespace korvelt {

// Puts the tokens of a line into the queue; false while the line waits for its continuation.
[[nodiscard]] bool queueLine(std::string_view line);

// Whether this command, as HlvReceiveCommand gives it, says that no other will come. Says so.
bool endsInput(std::string_view command);

// Answers the start-up dialog from the options and the input. Ends the program when that cannot
// succeed.
enum class StartupAnswer { NoDialog, Completed, Abandoned };
StartupAnswer QuJnlDbsRun();

}  // namespace korvelt

// Answers the start-up dialog (fields/startup_dialog.h) line by line: first with the options
// PREFIX, NAME and STATUS, then with what is typed. Code: startup_input.cpp
#pragma once

namespace korvelt {

// Ends the program when the dialog cannot be completed.
enum class StartupAnswer { NoDialog, Completed, Abandoned };
StartupAnswer QuJnlDbsRun();

}  // namespace korvelt

// Command files: any file of commands, a journal above all, is read with "@name". One flat loop
// reads lines and hands them to QuLineInput; "@name" inside a file only puts that file on top of
// the stack. Code: command_files.cpp
#pragma once

namespace korvelt {

// The command "@"; the file name and the number of lines wait in the token queue. Outside a file it
// returns when reading has stopped. False after an error.
[[nodiscard]] bool QuTtyCmdFile();

// Whether lines come from a file now.
bool isReadingCommandFile();
// Also true when the reading has stopped inside a file, where "@" goes on.
bool QuTtyCmdFileOpen();

// What follows on the present line, if anything, belongs to another command.
void noteCompleteCommand();

// Tells which command of the file was not carried out, where the reading has stopped, and whether
// "@" goes on there. Nothing when no file is read.
void tellFailureInFile(bool canGoOn);

// EXIT in a file ends the others, too, that wait for it. Where nobody sees that, it tells which one
// had more commands, and the exit code does.
void tellWhatExitLeavesOut();

// The commands "@.." and "@?".
void closeCommandFile();
void showCommandFiles();

}  // namespace korvelt

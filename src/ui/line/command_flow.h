// From one item of a command to the next: the item takes its word, its callbacks run, and the item
// that follows waits for the next word, until the command is complete and stands in the journal.
// Code: command_flow.cpp
#pragma once

#include "ui/tokens/tokens.h"

namespace korvelt {

enum class Progress {
  Expected,  // the command goes on with another word
  Complete,  // or nothing was there to be taken
  Failed     // a message has said why; the waiting tokens are dropped
};

// Gives the word to the item that waits.
Progress takeWord(Token& token);

// A word that was understood ends a series of errors, which otherwise ends the program.
void forgetErrors();

// END at the present loop point.
void endLoop();

// Forgets what has been entered since the last loop point; of all commands.
void giveUpPresentCommand();
void giveUpCommands();

}  // namespace korvelt

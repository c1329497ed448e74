// The command processor: takes one token after the other, walks the item tree along them, and runs
// the callbacks when a command is complete. The items that wait for input stand on a stack; "#" and
// LOOP leave marks on it.
//
//   loop.cpp -> QuTtyToken -> Item::takeInput          the item takes the word
//                          -> QuItemActivate           (activation/activation.h) callbacks
//                          -> QuJnlAdd, QuJnlWrite     (journal/journal.h)
//
// Here: the control words. From item to item: command_flow.h. "?" and "??": command_help.h. One
// word for one item: items/command_input.h. The stack: items/command_stack.h. The order in which a
// dialog asks: items/next_input.h.
#pragma once

#include <optional>
#include <string>

#include "ui/items/item.h"
#include "ui/tokens/tokens.h"

namespace korvelt {

// Makes `top` the start of all commands.
void QuTtyReset(Item& top);

// Processes one token. False when the rest of the line, or of a command file, must not be
// processed.
bool QuTtyToken(Token token);

// Aborts the command when one of its items no longer applies; false when it did.
bool QuTtyCheckCommand();

// What to ask for the next word: the question and the default.
std::string QuTtyPrompt();

// The words that can come next, as they are typed, and the place of the default among them.
struct Alternatives {
  Strings words;
  std::optional<std::size_t> standard;
};
Alternatives QuTtyAlternatives();

// The item that the next word is for.
Item& QuCurMenu();

}  // namespace korvelt

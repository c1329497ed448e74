// The journal: every completed action as the command that repeats it. Words are added while a
// command is entered, taken back when it is, and written when the command is complete.
//
//   line/               adds what is typed
//   dialog_journal.h    adds what a dialog holds, when a window has accepted it
//
// The file is a command file (line/command_files.h). Its own notes begin with "%%", comments with
// "%"; a line that begins with blanks continues the command above it.
// Code: journal.cpp (the file), journal_entries.cpp (pending words), journal_layout.cpp (lines)
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "ui/items/item.h"
#include "ui/tokens/tokens.h"

namespace korvelt {

// Opens the journal and writes its head; a new one moves an older file of its name aside. False
// with a message when that fails.
[[nodiscard]] bool QuJnlOpen(const std::string& path, bool isNew);
// Goes on in another file; when it cannot be opened, the present journal stays.
void QuJnlReopen(const std::string& path, bool overwrite);
// Writes the end of the journal and closes it.
void QuJnlFooter();
// False once something could not be written.
bool isJournalComplete();
// Whether this file is the open journal.
bool isOpenJournal(const std::string& path);

// Adds a word as it stands; `item` is where it was entered.
void QuJnlAdd(TokenKind kind, std::string_view text, const Item* item);
// Adds a value, quoted where it needs that.
void QuJnlAddValue(std::string_view value, const Item* item);
// Begins an operation of an item that takes several, so that it can be taken back alone.
void QuJnlAddOperation(const Item& item);
void QuJnlDiscardOperation(const Item& item);
// Goes on in a new line when the description wants that at the item.
void addNewLine(const Item& item);
// Adds all that the description wants when a command passes the item: a new line, and words that
// stand for all before them.
void QuJnlAddPassing(const Item& item);

// Whether words wait that belong to an unfinished command.
bool QuJnlPending();

// Takes words back.
enum class Discard {
  Command,  // the whole command with its "#"
  Loop      // back to the last LOOP; when nothing was entered there, it goes too
};
void QuJnlDiscard(Discard extent);
// Takes back the last words that were entered at the item.
void QuJnlDiscardWords(const Item& item, int count);

// Takes back what was entered since the command was at one of these items.
void QuJnlDiscardBehind(std::span<Item* const> items);

// The command is complete: writes it and forgets it, but the words in front of a LOOP stay for its
// next pass. With `suppress` the command leaves no trace in the file; comments in it do.
void QuJnlWrite(bool suppress = false);
// Writes what the command has got since the last time. A Selection calls this after every operation
// of a group in parentheses, which takes effect before the command is complete.
void writeOpenGroup(bool suppress);

// Shows the pending command, for "-?".
void QuJnlShowInput();

}  // namespace korvelt

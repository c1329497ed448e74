// Messages of the environment to the person. A message is put together from pieces and then issued
// once; until then it can be dropped, which is how a word is tried on several items in turn:
//
//   QuMsgAppend("Ambiguous input: ");
//   QuMsgAppend(token.typed + "\n");
//   ... QuMsgEmit(MessageKind::Error);  or  QuMsgDiscard();
//
// A piece brings its own line ends. Routines that analyse use MSGPUT and its like
// (base/messages.h). Both come out through the same hook (base/hooks.h).
// Code: message_output.cpp
#pragma once

#include <string>
#include <string_view>

#include "base/hooks.h"
#include "ui/dialogs/value_types.h"

namespace korvelt {

void QuMsgAppend(std::string_view text);

// Appends why a word is refused, unless the pending message says so already: several fields can
// refuse it for the same reason.
void addReason(std::string_view text);

// Whether the message so far has this text.
bool messageHolds(std::string_view text);

// Appends the texts in columns, as wide as a line allows.
void QuMsgColumns(const Strings& texts);

// The text as a line in a frame of stars, for what ends the program.
std::string framed(std::string_view text);

// Drops the pending message.
void QuMsgDiscard();

// Appends `text` and issues the pending message; nothing happens while that is empty. Errors go to
// standard error, everything else to standard output.
void QuMsgEmit(MessageKind kind, std::string_view text = {});

}  // namespace korvelt

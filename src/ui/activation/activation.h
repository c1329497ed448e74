// What happens when a person has chosen an item or completed a dialog. Line mode and windows both
// end in QuItemActivate:
//
//   QuItemActivate
//     QuCbkAccept     values out (callback_exchange.h), the item's callback, its requests, journal
//                     (journal/dialog_journal.h), refill of named lists (named_lists.h)
//     QuCbkUpdate...  the same for the dialog that opens or changes: its callback fills in values,
//                     then the lists of its items are filled
//
// A callback is found by name in the call registry (base/call_registry.h). When it refuses, the
// dialog stays and nothing is journalled. Unless it is done, the model is as it was before,
// whatever the callback had changed. Where a part is done and stands (partlyDone in
// dialogs/dialog_callback.h), the command goes on and is journalled, and counts as refused for the
// exit code. Code: activation.cpp (the flows), callbacks.cpp (one call, the test callbacks)
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "base/call_registry.h"
#include "ui/items/item_queries.h"

namespace korvelt {

// Who activates: line mode enters values into the items itself; a window's values are read first.
enum class From { Line, Window };

Answer QuItemActivate(Item& item, From from);

// Has the callbacks fill an open dialog anew, since the model has changed elsewhere: for the
// dialog, or for the item that was chosen in it. Nothing is said or written to the journal.
void fillAgain(Item& item);

// The single flows; each returns what the callback answers, Done when the item has none.
Answer QuCbkUpdate(Item& item);
Answer QuCbkFill(Item& item);

// The same for help. Nothing when the help file has told all there is.
std::optional<Answer> QuCbkHelp(Item& item, From from);

// Asks the item's callback what was picked. It finds the entries of the pick (XSPTXT and its like,
// called by `describe`) and leaves the values; it refuses when nothing was hit.
Answer QuCbkPick(Item& item, const std::function<void()>& describe);

// Help on the alternatives of an item that match `pattern`; the callback finds them under
// "HelpItemList".
void QuCbkHelpList(Item& item, std::string_view pattern, const Strings& names, ValueType type);

// The callback filed as "StartApplication", when there is one; the start ends unless it is done.
Answer QuStartApp();

// The callback filed as "CommandFileRead", when there is one: what may wait while a command file is
// read, as pictures do that show each change, happens there.
void tellCommandFileIsRead();

// Calls the routine filed under a name. One that is not filed gives a warning and counts as done.
Answer QuCbkCall(std::string_view name, std::string_view action);

// Reports of callback calls: 0 none, 1 those that fail, 2 all.
void traceCallbacks(int level);
int callbackTrace();

// Files CBKMsgErr, CBKMsgOK, CBKDumErr and CBKDumOK: callbacks that only show their action text or
// do nothing, for descriptions under construction and for tests.
void QuCbkInstall();

}  // namespace korvelt

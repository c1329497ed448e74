#include "ui/activation/activation.h"

#include <utility>

#include "base/call_registry.h"
#include "base/held_messages.h"
#include "base/interrupt.h"
#include "database/model_changes.h"
#include "database/model_file.h"
#include "ui/activation/callback_exchange.h"
#include "ui/activation/named_lists.h"
#include "ui/activation/run.h"
#include "ui/activation/saving.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"
#include "ui/items/command_stack.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/items/next_input.h"
#include "ui/items/offered_items.h"
#include "ui/journal/dialog_journal.h"
#include "ui/journal/journal.h"
#include "ui/tokens/words.h"

namespace korvelt {
namespace {

constexpr int refused = 1;
constexpr int endProgram = -1;

struct Activation {
  bool completesDialog = false;  // in a window: the action is to be written to the journal
  bool valuesStored = false;     // the dialog values hold those of the present dialog
  int status = 0;
};
Activation current;

void fillListsBelow(const Item& parent) {
  for (const auto& child : parent.children()) {
    ListFillNamed(child->list);
    ListFillNamed(child->notFromList);
    fillListsBelow(*child);
  }
}

int refuse(std::string_view message) {
  QuMsgEmit(MessageKind::Error, message);
  return current.status = refused;
}

// What is left open in the dialog that a button accepts; empty when nothing is.
std::string whatIsMissing(Item& button) {
  Item* dialog = QuItemDialog(button);
  if (!dialog || button.type != ItemType::PushButton || QuItemSelection(button)) return {};
  for (Item* each = dialog->firstChild(); each; each = QuItemNextInDialog(*each))
    if (std::string missing = each->whatIsMissing(); !missing.empty() && QuItemEffective(*each))
      return missing;
  return {};
}

// Gives the next callback the values of the item's dialog, and only those.
void prepare(Item& item) {
  XSCLRB();
  QuFlagsBeforeCallback(item);
  storeValues(item);
}

// The journal has one place where a command grows: a dialog cannot be accepted while typed words
// wait there for the rest of their command.
bool mustWaitForTypedCommand() {
  if (!current.completesDialog || !QuJnlPending()) return false;
  refuse("Complete linemode command first.\n");
  return true;
}

// Calls a callback and applies what it asks for. One that fails but leaves something in the model
// has done a part of the command: the journal needs it, and what follows goes on.
int call(Item& item, std::string_view name, const std::string& action) {
  const int status = QuCbkCall(name, action);
  QuFlagsAfterCallback(item);
  if (status == endProgram) QuExit();
  if (status != refused || !changesStand()) return status;
  noteRefusedCommand();
  return 0;
}

void writeJournal(Item& item) {
  if (current.completesDialog && !callbackRequests().journalReplaced) {
    QuJnlLogAction(item);
    QuJnlWrite();
  }
  if (std::exchange(current.completesDialog, false))
    keepChanges();  // what the journal holds stands
}

void refreshLists(const Item& item) {
  if (ListRefreshAfter(item)) current.valuesStored = false;
}

// Whether a window action ends a command: nothing is left to be filled in behind it.
bool completesDialog(Item& item) {
  if (item.acceptCallback.empty() && !(item.init && item.line)) return false;
  if (item.type != ItemType::PushButton) return !QuItemNextDefault(item);
  return !item.firstChild() || !QuItemSelectable(*item.firstChild());
}

bool isOperation(const Item& item) {
  return item.type == ItemType::PushButton && item.parent()->type == ItemType::Selection;
}

int QuCbkAccept(Item& item) {
  int status = 0;
  CallbackRequests next;
  if (!item.acceptCallback.empty()) {
    if (const std::string missing = whatIsMissing(item); !missing.empty()) return refuse(missing);
    prepare(item);
    if (current.completesDialog && item.exits) QuExitProgram();
    if (mustWaitForTypedCommand()) return refused;
    status = call(item, item.acceptCallback, QuCbkActionTxt(item, CallbackKind::Accept));
    if (status == refused) return refused;
    if (item.exits) QuExit();
    next = callbackRequests();
  }
  writeJournal(item);
  if (status == 0) refreshLists(item);

  while (status == 0 && !next.nextCallback.empty()) {
    if (next.nextAction.empty()) next.nextAction = QuCbkActionTxt(item, CallbackKind::Accept);
    QuFlagsBeforeCallback(item);
    status = call(item, next.nextCallback, next.nextAction);
    if (status == 0) {
      next = callbackRequests();
      refreshLists(item);
    }
  }
  return status;
}

int QuCbkUpdateFill(Item& item) {
  current.valuesStored = false;
  int status = QuCbkUpdate(item);
  Item* dialog = QuItemDialog(item);
  if (status == refused || !dialog) return status;

  for (Item* each = QuItemNextInDialog(*dialog); each; each = QuItemNextInDialog(*each)) {
    if (each->fillCallback.empty()) continue;
    if (!current.valuesStored) {
      prepare(item);
      current.valuesStored = true;
    }
    status = QuCbkFill(*each);
    if (status == refused) return refused;
  }
  return status;
}

int activate(Item& item) {
  if (!item.acceptCallback.empty())
    if (const int status = QuCbkAccept(item); status != 0) return status;
  if (!QuItemDialog(item)) return item.updateCallback.empty() ? 0 : QuCbkUpdate(item);
  return isDialog(item) || item.init ? QuCbkUpdateFill(item) : 0;
}

// A callback that belongs to no item.
int callIfFiled(std::string_view name) {
  if (!CbAddress(name)) return 0;
  prepare(topItem());
  const int status = QuCbkCall(name, " ");
  if (status == 0) QuFlagsAfterCallback(topItem());
  return status;
}

// What callbacks refuse leaves nothing behind.
int carryOut(Item& item) {
  ModelChanges changes;
  HeldMessages messages;
  const int status = activate(item);
  if (status != 0 && changes.undo()) {
    messages.keepProblems();
    ListRefreshAll();
  }
  return status;
}

}  // namespace

int QuItemActivate(Item& item, From from) {
  if (item.exits && !mayLeave()) return current.status = refused;
  if (!item.interrupt.empty()) savePointBeforeWork();
  const Work work(item.interrupt);
  current = {};
  forgetCallbackRequests();
  if (isDialog(item)) fillListsBelow(item);
  if (from == From::Window) {
    if (QuTtyActive(item))
      return refuse(
          "This dialogbox is active in linemode.\n"
          "Please go back to linemode and complete the command.\n");
    current.completesDialog = completesDialog(item);
    if (current.completesDialog && isOperation(item)) item.parent()->SelSetAction(item);
  }
  // Its buttons act for it.
  if (item.type == ItemType::Selection) return 0;

  if (!item.setState.empty()) QuSetState(item.setState);
  const int status = carryOut(item);
  if (from == From::Window) QuInterruptClear();
  return current.status = status;
}

int QuCbkUpdate(Item& item) {
  const Item* dialog = QuItemDialog(item);
  const std::string& callback =
      item.updateCallback.empty() && dialog ? dialog->updateCallback : item.updateCallback;
  if (callback.empty()) return 0;

  prepare(item);
  current.valuesStored = true;
  if (current.completesDialog && item.exits) QuExitProgram();
  if (mustWaitForTypedCommand()) return refused;
  const int status = call(item, callback, QuCbkActionTxt(item, CallbackKind::Update));
  if (status == refused) return refused;
  fetchValues(item);
  if (item.exits) QuExit();
  writeJournal(item);
  refreshLists(item);
  return status;
}

int QuCbkFill(Item& item) {
  if (item.fillCallback.empty()) return 0;
  // The values on offer and the chosen one travel under the same Ident.
  const bool hasChoice = item.type == ItemType::ListBox || item.type == ItemType::PFListBox;
  if (hasChoice) XSUNDF(item.key());
  const int status = QuCbkCall(item.fillCallback, QuCbkActionTxt(item, CallbackKind::Fill));
  if (status != 0)
    QuMsgEmit(
        MessageKind::Error,
        "        QuCbkFill: Error returned from application call back : " + item.name() + "\n");
  if (status == endProgram) QuExit();
  if (status == refused) return refused;

  item.VecAiToItem();
  if (hasChoice) {
    XSUNDF(item.key());
    item.ItemToAi();
  }
  return status;
}

int QuCbkHelp(Item& item, From from) {
  const HelpPlace place = from == From::Window ? HelpPlace::Window : HelpPlace::Prompt;
  HelpFound found = HelpFound::No;
  if (!item.helpKey.empty()) found = QuHelpShow(item.helpKey, place);
  if (!item.helpCallback.empty()) {
    prepare(item);
    const int status = QuCbkCall(item.helpCallback, QuCbkActionTxt(item, CallbackKind::Help));
    if (status == endProgram) QuExit();
    if (status != 0) return status;
  }
  return found == HelpFound::NothingMore ? -1 : 0;
}

int QuCbkPick(Item& item, const std::function<void()>& describe) {
  XSCLRB();
  QuFlagsBeforeCallback(item);
  describe();
  const int status = call(item, item.pickCallback, QuCbkActionTxt(item, CallbackKind::Pick));
  if (status == refused) return refused;
  refreshLists(item);
  return status;
}

int QuCbkHelpList(Item& item, std::string_view pattern, const Strings& names, ValueType type) {
  if (pattern.empty() || item.helpCallback.empty()) return 0;
  setHelpItems(QuWordList(pattern, names), type);
  const int status = QuCbkHelp(item, From::Line);
  setHelpItems({}, ValueType::Text);
  return status;
}

int QuStartApp() { return callIfFiled("StartApplication"); }
void tellCommandFileIsRead() { (void)callIfFiled("CommandFileRead"); }

}  // namespace korvelt

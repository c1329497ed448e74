#include "ui/activation/activation.h"

#include <utility>

#include "base/call_registry.h"
#include "base/function_ref.h"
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

using enum Answer;

struct Activation {
  bool completesDialog = false;  // in a window: the action is to be written to the journal
  bool valuesStored = false;     // the dialog values hold those of the present dialog
  bool isPartlyDone = false;     // the journal has yet to tell it
};
Activation current;

void fillListsBelow(const Item& parent) {
  for (const auto& child : parent.children()) {
    ListFillNamed(child->list);
    ListFillNamed(child->notFromList);
    fillListsBelow(*child);
  }
}

Answer refuseWith(std::string_view message) {
  QuMsgEmit(MessageKind::Error, message);
  return Refused;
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
  QuMsgEmit(MessageKind::Error, "Complete linemode command first.\n");
  return true;
}

// Calls a callback and applies what it asks for. One that fails but leaves something in the model
// has done a part of the command: the journal needs it, and what follows goes on.
Answer call(Item& item, std::string_view name, const std::string& action) {
  const Answer answer = QuCbkCall(name, action);
  QuFlagsAfterCallback(item);
  if (answer == EndProgram) QuExit();
  if (answer != Refused || !changesStand()) return answer;
  noteRefusedCommand();
  current.isPartlyDone = true;
  return Done;
}

// Whoever plays the journal gets more than the model had, where the command was interrupted.
void noteHowItEnded() {
  if (!std::exchange(current.isPartlyDone, false) || !QuJnlPending()) return;
  QuJnlAdd(TokenKind::Comment,
           QuCheckInterrupt() ? "%% This command was interrupted. Played again, it may do more."
                              : "%% This command was not carried out whole.",
           nullptr);
}

// The words of a typed command wait there already.
void writeJournal(Item& item) {
  const bool isToBeWritten = current.completesDialog && !callbackRequests().journalReplaced;
  if (isToBeWritten) QuJnlLogAction(item);
  noteHowItEnded();
  if (isToBeWritten) QuJnlWrite();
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

Answer QuCbkAccept(Item& item) {
  Answer answer = Done;
  CallbackRequests next;
  if (!item.acceptCallback.empty()) {
    if (const std::string missing = whatIsMissing(item); !missing.empty())
      return refuseWith(missing);
    prepare(item);
    if (current.completesDialog && item.exits) QuExitProgram();
    if (mustWaitForTypedCommand()) return Refused;
    answer = call(item, item.acceptCallback, QuCbkActionTxt(item, CallbackKind::Accept));
    if (answer == Refused) return Refused;
    if (item.exits) QuExit();
    next = callbackRequests();
  }
  writeJournal(item);
  if (answer == Done) refreshLists(item);

  while (answer == Done && !next.nextCallback.empty()) {
    if (next.nextAction.empty()) next.nextAction = QuCbkActionTxt(item, CallbackKind::Accept);
    QuFlagsBeforeCallback(item);
    answer = call(item, next.nextCallback, next.nextAction);
    if (answer == Done) {
      next = callbackRequests();
      refreshLists(item);
    }
  }
  return answer;
}

Answer QuCbkUpdateFill(Item& item) {
  current.valuesStored = false;
  Answer answer = QuCbkUpdate(item);
  Item* dialog = QuItemDialog(item);
  if (answer == Refused || !dialog) return answer;

  for (Item* each = QuItemNextInDialog(*dialog); each; each = QuItemNextInDialog(*each)) {
    if (each->fillCallback.empty()) continue;
    if (!current.valuesStored) {
      prepare(item);
      current.valuesStored = true;
    }
    answer = QuCbkFill(*each);
    if (answer == Refused) return Refused;
  }
  return answer;
}

Answer activate(Item& item) {
  if (!item.acceptCallback.empty())
    if (const Answer answer = QuCbkAccept(item); answer != Done) return answer;
  if (!QuItemDialog(item)) return item.updateCallback.empty() ? Done : QuCbkUpdate(item);
  return isDialog(item) || item.init ? QuCbkUpdateFill(item) : Done;
}

// A callback that belongs to no item.
Answer callIfFiled(std::string_view name) {
  if (!CbAddress(name)) return Done;
  prepare(topItem());
  const Answer answer = QuCbkCall(name, " ");
  if (answer == Done) QuFlagsAfterCallback(topItem());
  return answer;
}

// What callbacks refuse leaves nothing behind.
Answer carryOut(Item& item) {
  ModelChanges changes;
  HeldMessages messages;
  const Answer answer = activate(item);
  if (answer != Done && changes.undo()) {
    messages.keepProblems();
    ListRefreshAll();
  }
  return answer;
}

// Nothing is said, and what fails leaves nothing behind.
void fillQuietly(FunctionRef<Answer()> fill) {
  current = {};
  forgetCallbackRequests();
  const auto show = std::exchange(hooks().showMessage, [](MessageKind, bool, std::string_view) {});
  {
    const HeldMessages messages;
    ModelChanges changes;
    if (fill() != Done) changes.undo();
  }
  hooks().showMessage = show;
}

}  // namespace

Answer QuItemActivate(Item& item, From from) {
  if (item.exits && !mayLeave()) return Refused;
  if (!item.interrupt.empty()) savePointBeforeWork();
  const Work work(item.interrupt);
  current = {};
  forgetCallbackRequests();
  if (isDialog(item)) fillListsBelow(item);
  if (from == From::Window) {
    if (QuTtyActive(item))
      return refuseWith(
          "This dialogbox is active in linemode.\n"
          "Please go back to linemode and complete the command.\n");
    current.completesDialog = completesDialog(item);
    if (current.completesDialog && isOperation(item)) item.parent()->SelSetAction(item);
  }
  // Its buttons act for it.
  if (item.type == ItemType::Selection) return Done;

  if (!item.setState.empty()) QuSetState(item.setState);
  const Answer answer = carryOut(item);
  if (from == From::Window) QuInterruptClear();
  return answer;
}

void fillAgain(Item& item) {
  fillQuietly([&] { return QuCbkUpdateFill(item); });
}

Answer QuCbkUpdate(Item& item) {
  const Item* dialog = QuItemDialog(item);
  const std::string& callback =
      item.updateCallback.empty() && dialog ? dialog->updateCallback : item.updateCallback;
  if (callback.empty()) return Done;

  prepare(item);
  current.valuesStored = true;
  if (current.completesDialog && item.exits) QuExitProgram();
  if (mustWaitForTypedCommand()) return Refused;
  const Answer answer = call(item, callback, QuCbkActionTxt(item, CallbackKind::Update));
  if (answer == Refused) return Refused;
  fetchValues(item);
  if (item.exits) QuExit();
  writeJournal(item);
  refreshLists(item);
  return answer;
}

Answer QuCbkFill(Item& item) {
  if (item.fillCallback.empty()) return Done;
  // The values on offer and the chosen one travel under the same Ident.
  const bool hasChoice = item.type == ItemType::ListBox || item.type == ItemType::PFListBox;
  if (hasChoice) XSUNDF(item.key());
  const Answer answer = QuCbkCall(item.fillCallback, QuCbkActionTxt(item, CallbackKind::Fill));
  if (answer != Done)
    QuMsgEmit(
        MessageKind::Error,
        "        QuCbkFill: Error returned from application call back : " + item.name() + "\n");
  if (answer == EndProgram) QuExit();
  if (answer == Refused) return Refused;

  item.VecAiToItem();
  if (hasChoice) {
    XSUNDF(item.key());
    item.ItemToAi();
  }
  return answer;
}

std::optional<Answer> QuCbkHelp(Item& item, From from) {
  const HelpPlace place = from == From::Window ? HelpPlace::Window : HelpPlace::Prompt;
  HelpFound found = HelpFound::No;
  if (!item.helpKey.empty()) found = QuHelpShow(item.helpKey, place);
  if (!item.helpCallback.empty()) {
    prepare(item);
    const Answer answer = QuCbkCall(item.helpCallback, QuCbkActionTxt(item, CallbackKind::Help));
    if (answer == EndProgram) QuExit();
    if (answer != Done) return answer;
  }
  return found == HelpFound::NothingMore ? std::nullopt : std::optional(Done);
}

Answer QuCbkPick(Item& item, const std::function<void()>& describe) {
  XSCLRB();
  QuFlagsBeforeCallback(item);
  describe();
  const Answer answer = call(item, item.pickCallback, QuCbkActionTxt(item, CallbackKind::Pick));
  if (answer == Refused) return Refused;
  refreshLists(item);
  return answer;
}

void QuCbkHelpList(Item& item, std::string_view pattern, const Strings& names, ValueType type) {
  if (pattern.empty() || item.helpCallback.empty()) return;
  setHelpItems(QuWordList(pattern, names), type);
  (void)QuCbkHelp(item, From::Line);
  setHelpItems({}, ValueType::Text);
}

Answer QuStartApp() { return callIfFiled("StartApplication"); }
void tellCommandFileIsRead() { (void)callIfFiled("CommandFileRead"); }

}  // namespace korvelt

#include "ui/line/command_flow.h"

#include "base/text.h"
#include "ui/activation/activation.h"
#include "ui/activation/callback_exchange.h"
#include "ui/activation/run.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/fields/selection.h"
#include "ui/items/command_input.h"
#include "ui/items/command_stack.h"
#include "ui/items/item_queries.h"
#include "ui/items/next_input.h"
#include "ui/items/offered_items.h"
#include "ui/journal/journal.h"
#include "ui/line/command_files.h"

namespace korvelt {
namespace {

int consecutiveErrors = 0;

// Actions that the description keeps out of the journal, and those that the callback wrote there
// in words of its own.
bool isKeptOut(Item& last) {
  const Item* dialog = QuItemDialogBox(last);
  return last.noLog || (dialog && dialog->noLog) || callbackRequests().journalReplaced;
}

// ---- Failures

[[noreturn]] void endAfterErrors(const std::string& explanation, std::string_view reason) {
  QuMsgEmit(MessageKind::Error, explanation + "\n\n" + framed(reason));
  QuExitProgram(1);
}

void offerHelp() {
  std::string text = "You may use ? or ?? or HELP to get more help";
  if (consecutiveErrors > 2) text += ", or .. to abort the command";
  if (consecutiveErrors > 1) QuMsgEmit(MessageKind::Information, text + ".\n");
}

Progress refuseRecursion() {
  QuMsgDiscard();
  QuMsgEmit(MessageKind::Error, "Recursive command entrance is not allowed. Command aborted.\n");
  giveUpCommands();
  return Progress::Failed;
}

Progress refuseDeadEnd(const Item& item) {
  QuMsgAppend("Error in " + std::string(QuItemTypeName(item.type)) + " item with label: ");
  QuMsgEmit(MessageKind::Error,
            item.name() + "\nCannot find a valid alternative. The command is aborted.\n");
  giveUpPresentCommand();
  return Progress::Failed;
}

// In a file nobody has seen what was asked for. Some items have told it with their reason.
void tellQuestion() {
  const Item& current = commandStack().current();
  const std::string question = current.Item::question();
  if (&current == &commandStack().root() || CsIsBlank(question)) return;
  if (messageHolds(question + ": ") || messageHolds(current.name() + ": ")) return;
  QuMsgAppend("It was read as the answer to: " + question + "\n");
}

Progress refuseWord() {
  constexpr int mostErrors = 1000;
  if (isStrict() || isReadingCommandFile()) tellQuestion();
  QuMsgEmit(MessageKind::Error);
  if (isStrict()) {
    tellFailureInFile(false);
    endAfterErrors(
        "Input file error. Please correct command.\nForgot Exit at end of input file or\n"
        "FORCED-EXIT on command line?",
        "     INPUT FILE ERROR -- FORCED EXIT OF PROGRAM  ");
  }
  if (++consecutiveErrors > mostErrors)
    endAfterErrors("More than 1000 consecutive errors. Aborts execution.",
                   "     TO MANY ERRORS  --  FORCED EXIT OF PROGRAM  ");
  offerHelp();
  return Progress::Failed;
}

// ---- The way through a command

// Whether the command goes on after the item. At other items the next word chooses inside.
bool isPassed(const Item& item) {
  switch (item.type) {
    case ItemType::PushButton:
    case ItemType::MenuButton:
      return true;
    case ItemType::DialogBox:
    case ItemType::AttDialogBox:
    case ItemType::OptionButton:
    case ItemType::RadioButton:
      return !item.select;
    case ItemType::Label:
      return item.line && !item.select;
    default:
      return false;
  }
}

// So many words back, the present one counted, but not out of a loop. An operation of a Selection
// is entered anew as a whole.
void goBack(int steps) {
  CommandStack& stack = commandStack();
  if (const Item* selection = QuItemSelection(stack.current())) stack.returnTo(*selection);
  while (steps > 1 && stack.stepBack())
    if (!isPassed(stack.current())) --steps;
  stack.current().forgetInput();
  QuJnlDiscardBehind(stack.itemsBefore());
}

// Runs the callbacks of an item that has its input. A refusal takes the command back as far as the
// callback says.
bool accept(Item& item) {
  if (item.exits) tellWhatExitLeavesOut();
  const Answer answer =
      item.type == ItemType::Selection ? SelRunAction(item) : QuItemActivate(item, From::Line);
  if (answer == Answer::Done) return true;

  const int steps = takeStepsBack();
  forgetErrors();
  if (steps < 0)
    giveUpCommands();
  else if (steps == 0)
    giveUpPresentCommand();
  else
    goBack(steps);
  return false;
}

Progress complete(Item& last) {
  const bool keptOut = isKeptOut(last);
  for (Item* item : commandStack().itemsBefore()) item->keepInput();
  commandStack().current().keepInput();
  commandStack().returnToLoop();
  QuJnlWrite(keptOut);
  return Progress::Complete;
}

Progress waitAt(Item& item) {
  addNewLine(item);
  commandStack().push(item);
  return Progress::Expected;
}

// From an item that is done to the next one that waits for a word. Dialogs are entered and buttons
// pressed on the way.
Progress goOnAfter(Item* done) {
  for (;;) {
    Item* next = QuItemNextDefault(*done);
    if (!next) return complete(*done);

    if (next->type == ItemType::Selection && QuItemIsBelow(*done, *next)) {
      if (!accept(*next)) return Progress::Failed;
      if (selectionIsOpen(*next)) {
        writeOpenGroup(next->noLog);
        commandStack().push(*next);
        return Progress::Expected;
      }
      done = next;
      continue;
    }
    if (next->type == ItemType::PushButton) {
      QuJnlAddPassing(*next);
      if (!accept(*next)) return Progress::Failed;
      done = next;
      next = QuItemFirstSelectable(*done);
      if (!next) return complete(*done);
    }
    if (!isDialog(*next)) return waitAt(*next);

    if (commandStack().holds(*next)) return refuseRecursion();
    if (!accept(*next)) return Progress::Failed;
    if (next->select) return waitAt(*next);
    QuJnlAddPassing(*next);
    commandStack().push(*next);
    done = next;
  }
}

}  // namespace

Progress takeWord(Token& token) {
  if (token.kind == TokenKind::Failed) return refuseWord();
  Item& current = commandStack().current();
  InputStep step = QuTtyMenuItemInput(current, token);
  if (step.result == InputResult::Refused)
    return isDialog(*step.reached) && step.reached != &current ? refuseRecursion() : refuseWord();
  if (step.result == InputResult::BackToLoop) {
    endLoop();
    return Progress::Complete;
  }
  if (!token.journal.empty()) QuJnlAdd(token.kind, token.journal, &current);
  if (step.result == InputResult::MoreExpected)
    return token.journal.empty() ? Progress::Complete : Progress::Expected;
  if (step.result == InputResult::CompleteInside) {
    step.reached = QuItemFirstSelectable(current);
    if (!step.reached) return refuseDeadEnd(current);
  }

  Item& reached = *step.reached;
  if (!accept(reached)) return Progress::Failed;
  const bool hasValue = step.result == InputResult::Complete;
  if (!hasValue && !isPassed(reached)) return waitAt(reached);
  if (!hasValue) QuJnlAddPassing(reached);
  // Inside a dialog only a button that takes part in line mode is a step of its own.
  const bool isStep =
      !QuItemDialog(current) || (reached.type == ItemType::PushButton && reached.line);
  if (isStep && &reached != &current) commandStack().push(reached);
  return goOnAfter(&reached);
}

void forgetErrors() { consecutiveErrors = 0; }

void endLoop() {
  Item& current = commandStack().current();
  QuJnlAdd(TokenKind::EndLoop, "END", &current);
  QuJnlWrite();
  current.loop.clear();
  commandStack().returnToLoop();
}

void giveUpPresentCommand() {
  commandStack().returnToLoop();
  QuJnlDiscard(Discard::Loop);
}

void giveUpCommands() {
  commandStack().returnToStart();
  while (QuJnlPending()) QuJnlDiscard(Discard::Command);
}

}  // namespace korvelt

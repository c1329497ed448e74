#include "ui/line/commands.h"

#include <algorithm>
#include <utility>

#include "base/numbers.h"
#include "base/text.h"
#include "ui/dialogs/message_output.h"
#include "ui/expressions/expressions.h"
#include "ui/items/command_input.h"
#include "ui/items/command_stack.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/items/offered_items.h"
#include "ui/journal/journal.h"
#include "ui/line/command_files.h"
#include "ui/line/command_flow.h"
#include "ui/line/command_help.h"
#include "ui/tokens/quote_token.h"

namespace korvelt {
namespace {

bool warn(std::string_view text) {
  QuMsgEmit(MessageKind::Warning, text);
  return false;
}

// Tells the item that waits, and the Selection around it, that the input is given up.
InputStep giveUpInput(Item& current, Token& token) {
  const TokenKind given = token.kind;
  const InputStep step = QuTtyMenuItemInput(current, token);
  Item* selection = QuItemSelection(current);
  const bool isTaken = token.kind != given || step.result == InputResult::MoreExpected;
  if (isTaken || !selection || selection == &current) return step;
  return selection->takeInput(token);
}

// "<<<": back to the last loop point, from there out of the loop. An item in the middle of a series
// only ends that.
bool giveUpBackToLoop(Token token) {
  CommandStack& stack = commandStack();
  const bool isAtLoop = stack.isBetweenCommands();
  const InputStep step = giveUpInput(stack.current(), token);
  // The item has turned the word into the ")" of its series.
  if (token.kind != TokenKind::BackToLoop) return takeWord(token) != Progress::Failed;
  if (step.result == InputResult::MoreExpected) {
    stack.returnTo(*step.reached);
    return true;
  }
  QuTokenClear();
  if (isAtLoop) stack.current().loop.clear();
  stack.returnToLoop();
  QuJnlDiscard(Discard::Loop);
  return true;
}

void insertCommand(const Token& token) {
  commandStack().insertCommand();
  QuJnlAdd(TokenKind::Insert, token.journal, &commandStack().root());
}

// Comments that begin with "%%" were written by the journal itself.
void recordComment(const Token& token) {
  if (token.journal.starts_with("%%")) return;
  QuJnlAdd(TokenKind::Comment, token.journal, nullptr);
  if (commandStack().items().size() == 1) QuJnlWrite();
}

// The number that it computes is the next word. One that fails counts as a word that is refused.
bool runExpression(const Token& token) {
  recordComment(token);
  double number;
  if (const auto offered = QuTtyDefault(commandStack().current());
      offered && CsToDbl(*offered, number))
    QuTtySymSetVar("default", number);
  else
    forgetVariable("default");
  {
    const QueuedInFront resultIsNext;
    if (QuProgRun(token.text)) return true;
  }
  Token failed;
  failed.kind = TokenKind::Failed;
  return takeWord(failed) != Progress::Failed;
}

bool beginLoop(const Token& token) {
  Item& current = commandStack().current();
  if (&current == &commandStack().root())
    return warn("It is not possible to start a LOOP at the top command level\n");
  if (!current.loop.empty()) return warn("Repeated use of LOOP ignored\n");
  if (QuItemSelection(current) || current.isHalfEntered())
    return warn("LOOP cannot be used inside a selection.\n");
  current.loop = "End";
  QuJnlAdd(TokenKind::Loop, token.journal, &current);
  return true;
}

// ";": takes defaults until the command is complete or a step takes nothing.
bool takeDefaults(const Token& token) {
  Progress progress = Progress::Expected;
  while (progress == Progress::Expected && QuTtyDefault(commandStack().current())) {
    Token each = token;
    progress = takeWord(each);
  }
  return progress != Progress::Failed;
}

// Whether all menus and dialogs on the way to the present item are still offered.
bool stillApplies() {
  return std::ranges::all_of(commandStack().items(), [](const Item* item) {
    return QuStateHolds(*item) && QuAppStateHolds(*item) && QuAppFlagHolds(*item);
  });
}

bool abortInvalidCommand() {
  QuMsgEmit(MessageKind::Warning,
            "The following command is presently not valid and is therefore aborted:\n");
  QuJnlShowInput();
  giveUpCommands();
  return false;
}

bool processToken(Token token) {
  Item& current = commandStack().current();
  switch (token.kind) {
    case TokenKind::End:
    case TokenKind::Shell:
      return true;
    case TokenKind::Defaults:
      return takeDefaults(token);
    case TokenKind::Abort:
      giveUpCommands();
      return true;
    case TokenKind::BackToLoop:
      return giveUpBackToLoop(std::move(token));
    case TokenKind::Help:
      showChoices(current, token.text);
      return true;
    case TokenKind::ExtendedHelp:
      showItemHelp(current, token.text);
      return true;
    case TokenKind::Insert:
      insertCommand(token);
      return true;
    case TokenKind::Comment:
      recordComment(token);
      return true;
    case TokenKind::Expression:
      return runExpression(token);
    case TokenKind::ShowInput:
      QuJnlShowInput();
      return true;
    case TokenKind::ShowFiles:
      showCommandFiles();
      return true;
    case TokenKind::CloseFile:
      closeCommandFile();
      return true;
    case TokenKind::CommandFile:
      return QuTtyCmdFile();
    case TokenKind::Loop:
      return beginLoop(token);
    case TokenKind::EndLoop:
      if (current.loop.empty())
        return warn("No loop is in effect" +
                    (current.name().empty() ? "" : " at: " + current.name()) + "\n");
      endLoop();
      return true;
    default:
      if (!current.loop.empty() && !stillApplies()) return abortInvalidCommand();
      return takeWord(token) != Progress::Failed;
  }
}

}  // namespace

void QuTtyReset(Item& top) { commandStack().start(top); }

Item& QuCurMenu() { return commandStack().current(); }

bool QuTtyToken(Token token) {
  const bool done = processToken(std::move(token));
  if (done) forgetErrors();
  return done;
}

// A loop that has deleted the last object still waits for its END.
bool QuTtyCheckCommand() {
  return commandStack().isBetweenCommands() || stillApplies() || abortInvalidCommand();
}

std::string QuTtyPrompt() {
  Item& current = commandStack().current();
  std::string prompt = current.question();
  if (&current != &commandStack().root() && !CsIsBlank(prompt))
    prompt = std::string(trimEnd(prompt)) + "? ";
  if (const auto offered = QuTtyDefault(current))
    prompt += "/" + shownDefault(current, *offered) + "/ ";
  return prompt;
}

Alternatives QuTtyAlternatives() {
  Item& current = commandStack().current();
  const bool isMenu = choosesChild(current);
  Strings words = isMenu ? QuItemMatch(current, "") : current.inputWords();
  std::optional<std::size_t> place;
  if (const auto standard = QuTtyDefault(current)) {
    const auto found = std::ranges::find(words, *standard);
    place = static_cast<std::size_t>(found - words.begin());
    if (found == words.end()) words.push_back(*standard);
  }
  // Only these may follow as they are; every value is quoted where it would read as something else.
  if (!isMenu)
    for (std::string& word : words)
      if (word != "(" && word != ")") word = quoteToken(word);

  const bool takesSeries = current.type == ItemType::MListBox || QuItemSelection(current);
  if (!current.loop.empty())
    words.emplace_back("END");
  else if (&current != &commandStack().root() && !takesSeries)
    words.emplace_back("LOOP");
  return {std::move(words), place};
}

}  // namespace korvelt

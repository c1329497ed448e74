#include "ui/fields/selection.h"

#include <algorithm>
#include <utility>

#include "base/keywords.h"
#include "ui/activation/activation.h"
#include "ui/activation/callback_exchange.h"
#include "ui/activation/run.h"
#include "ui/dialogs/message_output.h"
#include "ui/fields/item_factory.h"
#include "ui/fields/item_kinds.h"
#include "ui/fields/series_help.h"
#include "ui/help/help.h"
#include "ui/items/command_input.h"
#include "ui/items/conditions.h"
#include "ui/items/item_queries.h"
#include "ui/items/offered_items.h"
#include "ui/journal/journal.h"
#include "ui/tokens/quote_token.h"
#include "ui/tokens/tokens.h"
#include "ui/tokens/words.h"

namespace korvelt {
namespace {

struct Operation {
  std::string_view label;
  bool takesObjects;
  std::string_view tip;
};

constexpr Operation operations[] = {
    {"Clear", false, "Clear the selection"},
    {"Complement", false, "Turn selection into complement"},
    {"Exclude", true, "Exclude the specified objects"},
    {"Include", true, "Include the specified objects"},
    {"Intersect", true, "Intersect with the specified objects"},
    {"Only", true, "Select only the specified objects"},
    {"List", true, "List the specified objects"},
    {"Undo", false, "Undo the last modification"},
};

const Operation* operationNamed(std::string_view label) {
  const auto found = std::find_if(std::begin(operations), std::end(operations),
                                  [&](auto& each) { return CsEqualNc(each.label, label); });
  return found == std::end(operations) ? nullptr : found;
}

const Operation* const include = operationNamed("Include");
const Operation* const only = operationNamed("Only");
const Operation* const listing = operationNamed("List");

class Selection : public Item {
 public:
  Selection() : Item(ItemType::Selection) {}
  std::unique_ptr<Item> copy() const override {
    auto other = std::make_unique<Selection>(*this);
    other->forgetInput();
    return other;
  }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    if (attribute == Attribute::Action) return addOperations(std::get<Strings>(given));
    return Item::setAttribute(attribute, given);
  }

  InputStep takeInput(Token& token) override;
  void forgetInput() override;
  std::string question() const override;
  std::optional<std::string> defaultInput() const override;
  Strings inputWords() override;
  void listInput(std::string_view text) override;
  void showHelp(std::string_view text) override;
  void logValue() override;

  Answer run();
  void SelSetAction(const Item& button) override { pressed_ = operationNamed(button.name()); }
  bool SelFirstFlag() const override { return !hasChanged_; }
  bool isOpen() const { return isOpen_; }
  void showList() const;

 private:
  bool addOperations(const Strings& labels);
  Item* buttonOf(const Operation& operation) const;
  std::vector<const Operation*> shownOperations() const;
  bool isWholeName(const Token& token) const;
  std::vector<const Operation*> matching(const Token& token) const;
  Item* objects() const { return QuItemFirstSelectable(const_cast<Selection&>(*this)); }

  InputStep giveUp(Token& token);
  InputStep takeParenthesis(Token& token);
  InputStep takeOperation(const Operation& operation, Token& token);
  InputStep takeObjects(Token& token);

  const Operation* current_ = nullptr;  // being entered
  const Operation* default_ = include;  // for objects without an operation
  const Operation* pressed_ = nullptr;  // by its button, for the journal
  bool isOpen_ = false;                 // in parentheses
  bool hasChanged_ = false;
};

// ---- Operations

bool Selection::addOperations(const Strings& labels) {
  bool known = true;
  for (const std::string& text : labels) {
    const Operation* operation = operationNamed(text);
    if (!operation) {
      QuMsgAppend("Illegal Action label: " + text + "   in Selection item\n");
      known = false;
    } else if (!buttonOf(*operation)) {
      Item& button = QuMenuItemNew(*this, ItemType::PushButton);
      QuItemCopyConditions(*this, button);
      button.label = button.ident = {std::string(operation->label)};
      button.actionText = "+" + button.name();
      button.tip = operation->tip;
      button.noLog = noLog || operation == listing;
      button.validate = validate;
      button.acceptCallback = acceptCallback;
      button.updateCallback = updateCallback;
      button.init = init;
    }
  }
  if (!known) QuMsgEmit(MessageKind::Error);
  return known;
}

Item* Selection::buttonOf(const Operation& operation) const {
  for (const auto& child : children())
    if (child->type == ItemType::PushButton && child->name() == operation.label) return child.get();
  return nullptr;
}

std::vector<const Operation*> Selection::shownOperations() const {
  std::vector<const Operation*> shown;
  for (const Operation& operation : operations)
    if (const Item* button = buttonOf(operation); button && QuItemShown(*button))
      shown.push_back(&operation);
  return shown;
}

// The objects that the callback has left, those that are selected in parentheses.
void Selection::showList() const {
  const CallbackRequests& requests = callbackRequests();
  Strings shown = requests.shownObjects;
  if (shown.empty()) return;
  for (std::size_t i = 0; i < shown.size(); ++i)
    if (requests.shownMarks[i] != 0) shown[i] = "(" + shown[i] + ")";
  QuMsgAppend("Available values (selected values are shown in parentheses):\n");
  QuMsgColumns(shown);
  QuMsgEmit(MessageKind::Information);
}

Answer Selection::run() {
  const Operation* operation = std::exchange(current_, nullptr);
  Item* button = operation ? buttonOf(*operation) : nullptr;
  if (!button) {
    if (!isOpen_) forgetInput();
    return Answer::Done;
  }
  Answer answer = QuItemActivate(*button, From::Line);
  if (answer == Answer::Done && operation == listing) {
    showList();
    QuJnlDiscardOperation(*this);
    if (!isOpen_) QuJnlAdd(TokenKind::Word, "( )", this);
  } else if (answer == Answer::Done) {
    hasChanged_ = true;
  } else if (isOpen_) {
    // The series goes on without it.
    noteRefusedCommand();
    QuJnlDiscardOperation(*this);
    answer = Answer::Done;
  }
  if (default_ == only) default_ = include;
  if (!isOpen_) forgetInput();
  return answer;
}

// ---- Line mode

void Selection::forgetInput() {
  current_ = nullptr;
  default_ = include;
  isOpen_ = hasChanged_ = false;
}

InputStep Selection::giveUp(Token& token) {
  if (isOpen_) {
    if (current_) {
      current_ = nullptr;
      QuJnlDiscardOperation(*this);
    } else {
      token.kind = TokenKind::Close;
      token.text = token.typed = token.journal = ")";
    }
    return expectMore();
  }
  forgetInput();
  return {this, InputResult::Complete};
}

InputStep Selection::takeInput(Token& token) {
  if (givesUp(token.kind)) return giveUp(token);
  if (!current_) QuJnlAddOperation(*this);

  if (takesDefault(token.kind) && isOpen_ && !current_) {
    token.kind = TokenKind::Close;
    token.journal = ")";
  }
  if (token.kind == TokenKind::Close || (token.kind == TokenKind::Open && !current_))
    return takeParenthesis(token);
  const std::vector<const Operation*> meant =
      isWholeName(token) ? std::vector<const Operation*>() : matching(token);
  if (meant.size() > 1) return refuse("Ambiguous input: " + token.typed + "\n");
  return meant.empty() ? takeObjects(token) : takeOperation(*meant.front(), token);
}

// A whole name goes before operations that it only abbreviates.
bool Selection::isWholeName(const Token& token) const {
  return objects() && !operationNamed(token.text) &&
         objects()->nameOnOffer(token.text) == Match::Exact;
}

// Only words without quotes name operations.
std::vector<const Operation*> Selection::matching(const Token& token) const {
  std::vector<const Operation*> meant;
  if (token.kind != TokenKind::Name && token.kind != TokenKind::Word) return meant;
  for (const Operation* each : shownOperations()) {
    const Match match = CsAbbrev(each->label, token.text);
    if (match == Match::Exact) return {each};
    if (match == Match::Abbreviated) meant.push_back(each);
  }
  return meant;
}

InputStep Selection::takeParenthesis(Token& token) {
  if (token.kind == TokenKind::Open) {
    if (isOpen_) {
      QuMsgEmit(MessageKind::Information, "Repeated use of selection start: ( ignored.\n");
      token.journal.clear();
    }
    isOpen_ = true;
    return expectMore();
  }
  if (!isOpen_ && current_) return refuse("Cannot understand: ).\n");
  if (current_) QuJnlDiscardOperation(*this);
  if (!isOpen_) token.journal = "( )";
  forgetInput();
  return {this, InputResult::Complete};
}

InputStep Selection::takeOperation(const Operation& operation, Token& token) {
  current_ = &operation;
  token.journal = CsUpper(operation.label);
  if (operation.takesObjects) {
    default_ = &operation;
    return expectMore();
  }
  // Outside parentheses it runs when the command goes on from here.
  if (!isOpen_) return {this, InputResult::Complete};
  QuJnlAdd(TokenKind::Word, token.journal, this);
  run();
  writeOpenGroup(noLog);
  token.journal.clear();
  return expectMore();
}

InputStep Selection::takeObjects(Token& token) {
  Item* item = objects();
  if (!item) return refuse("Input: " + token.typed + " does not match alternative list\n");
  const InputStep step = QuTtyMenuItemInput(*item, token);
  if (step.result == InputResult::Refused) {
    item->forgetInput();
    return step;
  }
  if (!current_) {
    current_ = default_;
    QuJnlAdd(TokenKind::Word, CsUpper(current_->label), this);
  }
  // A value that reads like an operation must not be taken for one.
  Token recorded;
  recorded.kind = TokenKind::Word;
  recorded.text = token.journal;
  if (!matching(recorded).empty()) token.journal = quoteAlways(token.journal);
  return {step.reached, step.result == InputResult::Complete ? step.result : InputResult::Moved};
}

std::string Selection::question() const {
  const Operation* operation = current_ ? current_ : default_;
  return Item::question() + " (" + std::string(operation->label) + ")";
}

std::optional<std::string> Selection::defaultInput() const {
  if (isOpen_ && !current_) return ")";
  Item* item = objects();
  return item ? QuTtyDefault(*item) : std::nullopt;
}

Strings Selection::inputWords() {
  Strings words{isOpen_ ? ")" : "("};
  for (const Operation* each : shownOperations()) words.push_back(CsUpper(each->label));
  if (Item* item = objects()) {
    const Strings more = item->inputWords();
    words.insert(words.end(), more.begin(), more.end());
  }
  return words;
}

void Selection::listInput(std::string_view text) {
  Strings words;
  for (const Operation* each : shownOperations()) words.push_back(CsUpper(each->label));
  words = QuWordList(text, words);
  if (!words.empty()) QuMsgColumns(words);
  if (Item* item = objects()) item->listInput(text);
}

void Selection::showHelp(std::string_view text) {
  Strings labels;
  for (const Operation* each : shownOperations())
    if (text.empty() || CsMatch(each->label, text)) labels.push_back(CsUpper(each->label));
  showSelectionHelp(text.empty() ? name() : "", labels, CsUpper(default_->label));
  if (Item* item = objects(); item && !text.empty()) item->showHelp(text);
}

// The operation whose button was pressed, with its objects.
void Selection::logValue() {
  const Operation* operation = std::exchange(pressed_, nullptr);
  QuJnlAdd(TokenKind::Word, operation ? CsUpper(operation->label) : "( )", this);
  Item* item = objects();
  if (operation && operation->takesObjects && item) item->logValue();
}

}  // namespace

std::unique_ptr<Item> makeSelection() { return std::make_unique<Selection>(); }

Answer SelRunAction(Item& selection) { return dynamic_cast<Selection&>(selection).run(); }

void showSelected(Item& selection, const Item& button) {
  if (operationNamed(button.name()) == listing) dynamic_cast<Selection&>(selection).showList();
}

bool selectionIsOpen(const Item& selection) {
  const auto* item = dynamic_cast<const Selection*>(&selection);
  return item && item->isOpen();
}

}  // namespace korvelt

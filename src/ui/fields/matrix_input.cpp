#include <cmath>
#include <utility>

#include "base/keywords.h"
#include "base/numbers.h"
#include "ui/activation/named_lists.h"
#include "ui/dialogs/message_output.h"
#include "ui/fields/matrix_item.h"
#include "ui/help/help.h"
#include "ui/journal/journal.h"
#include "ui/tokens/quote_token.h"
#include "ui/tokens/tokens.h"

namespace korvelt {
namespace {

// In the order of the actions.
constexpr std::string_view actionWords[] = {"EXCLUDE", "INCLUDE",   "INSERT-BEFORE",
                                            "ONLY",    "OVERWRITE", "LIST"};

}  // namespace

std::string MatrixItem::wordOf(Action action) {
  return std::string(actionWords[static_cast<std::size_t>(action) - 1]);
}

// Without AppDef a command begins with an empty table.
void MatrixItem::begin() {
  isUnderWay_ = true;
  before_ = rows_;
  if (!appDef) rows_.clear();
}

InputStep MatrixItem::complete() {
  isUnderWay_ = isOpen_ = isSpecificationNew_ = false;
  row_.clear();
  group_.clear();
  now_ = atSpecification_ = {};
  return {this, InputResult::Complete};
}

void MatrixItem::forgetInput() {
  if (before_) rows_ = *std::exchange(before_, std::nullopt);
  complete();
}

InputStep MatrixItem::giveUp() {
  if (!isOpen_ || isSpecificationNew_) {
    forgetInput();
    return {this, InputResult::Complete};
  }
  QuJnlDiscardOperation(*this);
  row_.clear();
  group_.clear();
  now_ = atSpecification_;
  isSpecificationNew_ = true;
  return expectMore();
}

InputStep MatrixItem::takeInput(Token& token) {
  makeEditors();
  if (givesUp(token.kind)) return giveUp();
  if (!isUnderWay_) begin();
  if (takesDefault(token.kind)) {
    if (mustNameAction()) return takeAction(defaultAction_, token);
    return takeEnd(token);
  }
  if (isOpen_ && isSpecificationNew_) {
    QuJnlAddOperation(*this);
    atSpecification_ = now_;
  }
  isSpecificationNew_ = false;

  if (group_.isPending()) return takeGroup(token);
  if (row_.empty()) {
    if (token.kind == TokenKind::Open || token.kind == TokenKind::Close)
      return takeParenthesis(token);
    if (const auto step = takeKeyword(token)) return *step;
  }
  if (!isWord(token.kind) || columns() == 0)
    return refuse("Cannot understand: " + token.typed + ".\n");
  if (mustNameAction())
    return refuse("Cannot understand: " + token.typed + ". Please select an action.\n");
  return now_.isSelecting ? takeBeginning(token) : takeValue(token);
}

InputStep MatrixItem::takeParenthesis(Token& token) {
  if (token.kind == TokenKind::Close) {
    if (!isOpen_ && now_.action != Action::None) return refuse("Cannot understand: ).\n");
    return takeEnd(token);
  }
  if (now_.action != Action::None && !isOpen_)
    return refuse("Paranthesis cannot be set after first input.\n");
  if (isOpen_) {
    QuMsgEmit(MessageKind::Information, "Repeated use of selection start ignored: (\n");
    token.journal.clear();
  }
  isOpen_ = isSpecificationNew_ = true;
  return expectMore();
}

InputStep MatrixItem::takeEnd(Token& token) {
  token.journal = isOpen_ ? ")" : "( )";
  if (now_.action == Action::Only) rows_.clear();  // nothing but nothing
  return complete();
}

// Only words without quotes are keywords; a value that looks like one is quoted. The whole name of
// something in the List goes before an action that it only abbreviates.
std::optional<InputStep> MatrixItem::takeKeyword(Token& token) {
  if (token.kind != TokenKind::Name && token.kind != TokenKind::Word) return std::nullopt;
  if (ListFindName(list, token.text) && CsArrFindNc(token.text, actionWords) < 0)
    return std::nullopt;
  if (now_.isSelecting && CsArrFindNc(token.text, columnOf(rows_, 0)) >= 0) return std::nullopt;
  std::vector<std::string_view> keywords(std::begin(actionWords), std::end(actionWords));
  // G can be a name, so among texts only the whole word begins a series of numbers.
  const bool offersGroup = columns() == 1 && !now_.isSelecting && !mustNameAction() &&
                           (isNumeric(types_.front()) || CsEqualNc(token.text, "GROUP"));
  if (offersGroup) keywords.push_back("GROUP");

  const int place = CsArrAbbrev(keywords, token.text);
  if (place == ambiguousMatch) return refuse("Ambiguous input: " + token.typed + "\n");
  if (place < 0) return std::nullopt;
  if (place < static_cast<int>(std::size(actionWords)))
    return takeAction(static_cast<Action>(place + 1), token);
  useDefaultAction();
  group_.begin();
  token.journal = "GROUP";
  return expectMore();
}

InputStep MatrixItem::takeAction(Action given, Token& token) {
  if (given == Action::List) {
    listRows();
    token.journal.clear();
    return expectMore();
  }
  const bool needsRow = given == Action::Insert || given == Action::Overwrite;
  if (needsRow && rows_.empty()) return refuse("Cannot select a value, there is none available.\n");
  now_ = {given, needsRow, 0};
  token.journal = wordOf(given);
  return expectMore();
}

void MatrixItem::useDefaultAction() {
  if (now_.action != Action::None) return;
  now_.action = defaultAction_;
  QuJnlAdd(TokenKind::Word, wordOf(now_.action), this);
}

InputStep MatrixItem::takeGroup(Token& token) {
  if (!group_.take(token)) return {this, InputResult::Refused};
  if (group_.hasEqualEnds()) {
    group_.takeBack();
    return refuse("The group TO value: " + token.typed +
                  " must be different from the group FROM value\n");
  }
  if (!group_.isComplete()) return expectMore();
  const std::vector<double> numbers = group_.values();
  if (numbers.empty()) {
    group_.takeBack();
    return {this, InputResult::Refused};
  }
  Strings values;
  Item& editor = *editors_.front();
  for (double number : numbers) {
    Token each;
    each.kind = TokenKind::Real;
    const bool isWhole = editor.valueType == ValueType::Integer && number == std::trunc(number);
    each.text = isWhole ? std::to_string(static_cast<long long>(number)) : CsFromDble(number);
    each.typed = each.text;
    if (editor.takeInput(each).result == InputResult::Refused) {
      group_.beginAgain(*this);
      return {this, InputResult::Refused};
    }
    values.push_back(*editor.value());
  }
  group_.clear();
  for (const std::string& value : values) applyRow({value});
  isSpecificationNew_ = true;
  return isOpen_ ? expectMore() : complete();
}

InputStep MatrixItem::takeValue(Token& token) {
  const std::size_t column = row_.size();
  Item& editor = *editors_[column];
  const bool isPattern = now_.action == Action::Exclude && CsHasWild(token.text);
  if (!isPattern) {
    if (editor.takeInput(token).result == InputResult::Refused) return {this, InputResult::Refused};
    token.text = *editor.value();
  }
  if (!isNumeric(editor.valueType)) token.journal = quoteAlways(token.text);
  useDefaultAction();
  if (column == 0 && isOpen_ && columns() > 1) QuJnlAdd(TokenKind::NewLine, {}, this);
  row_.push_back(token.text);
  if (row_.size() < columns()) return expectMore();
  applyRow(row_);
  row_.clear();
  isSpecificationNew_ = true;
  return isOpen_ ? expectMore() : complete();
}

// A value of the row that INSERT-BEFORE or OVERWRITE begins at.
InputStep MatrixItem::takeBeginning(Token& token) {
  const std::size_t column = row_.size();
  Strings given = row_;
  given.push_back(token.text);
  if (!isNumeric(types_[column]) && rowsLike(given).empty()) {
    const Strings values = columnOf(rows_, column);
    if (const int place = abbreviatedName(values, token.text); place >= 0)
      given.back() = values[static_cast<std::size_t>(place)];
  }
  const std::vector<std::size_t> rows = rowsLike(given);
  if (rows.empty()) return refuse(token.typed + " does not match anything.\n");
  if (given.size() == columns() && rows.size() > 1) {
    std::string message = "Ambiguous match:";
    for (const std::string& value : given) message += "   " + value;
    return refuse(message + "\n");
  }
  if (!isNumeric(types_[column])) token.journal = quoteAlways(given.back());
  row_ = std::move(given);
  if (row_.size() < columns()) return expectMore();
  now_.position = rows.front();
  now_.isSelecting = false;
  row_.clear();
  isSpecificationNew_ = true;
  return expectMore();
}

std::optional<std::string> MatrixItem::defaultInput() const {
  if (mustNameAction())
    return defaultAction_ == Action::None ? std::nullopt : std::optional(wordOf(defaultAction_));
  if (!isAtRowBegin()) return std::nullopt;
  const bool keepsRows = now_.action == Action::None && appDef && !rows_.empty();
  return isOpen_ || keepsRows ? std::optional<std::string>(")") : std::nullopt;
}

Strings MatrixItem::inputWords() {
  makeEditors();
  if (now_.isSelecting) return columnOf(rows_, row_.size());
  if (!isAtRowBegin()) return {};
  Strings words{isOpen_ ? ")" : "("};
  words.insert(words.end(), std::begin(actionWords), std::end(actionWords));
  if (columns() == 1 && !mustNameAction()) words.push_back("GROUP");
  return words;
}

void MatrixItem::applyRow(const Strings& row) {
  const auto place = [&](std::size_t index) {
    return rows_.begin() + static_cast<std::ptrdiff_t>(index);
  };
  switch (now_.action) {
    case Action::Exclude: {
      const std::vector<std::size_t> excluded = rowsLike(row);
      for (auto each = excluded.rbegin(); each != excluded.rend(); ++each)
        rows_.erase(place(*each));
      break;
    }
    case Action::Only:
      rows_ = {row};
      now_.action = Action::Include;
      break;
    case Action::Insert:
      rows_.insert(place(now_.position++), row);
      break;
    case Action::Overwrite:
      rows_[now_.position++] = row;
      if (now_.position == rows_.size()) now_.action = Action::Include;
      break;
    default:
      rows_.push_back(row);
  }
}

void MatrixItem::listRows() const {
  if (rows_.empty()) {
    QuHelpLine("No values have been entered.");
    return QuMsgEmit(MessageKind::Information);
  }
  showRows(rows_, Strings(label.begin() + 1, label.begin() + 1 + std::ssize(editors_)), types_);
}

}  // namespace korvelt

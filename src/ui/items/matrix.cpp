#include <algorithm>
#include <cmath>

#include "base/keywords.h"
#include "base/numbers.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/help/help.h"
#include "ui/items/item_kinds.h"
#include "ui/items/number_group.h"
#include "ui/items/series_help.h"
#include "ui/journal/journal.h"
#include "ui/line/quote_token.h"
#include "ui/line/tokens.h"

namespace korvelt {
namespace {

enum class Action { None, Exclude, Include, Insert, Only, Overwrite, List };
constexpr std::string_view actionWords[] = {"EXCLUDE", "INCLUDE",   "INSERT-BEFORE",
                                            "ONLY",    "OVERWRITE", "LIST"};

std::string wordOf(Action action) {
  return std::string(actionWords[static_cast<std::size_t>(action) - 1]);
}

bool isNumeric(ValueType type) { return type <= ValueType::Double; }

// A table. The first label names the whole, then one label and one Ident belong to each column. In
// line mode an action says what happens with the rows that follow it; INSERT-BEFORE and OVERWRITE
// first take the values of the row that they begin at.
class Matrix : public Item {
 public:
  Matrix() : Item(ItemType::Matrix) { height = 6; }
  Matrix(const Matrix& other)
      : Item(other),
        rows_(other.rows_),
        defaultAction_(other.defaultAction_),
        isActionRequired_(other.isActionRequired_) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<Matrix>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override;

  void ItemToAi() override;
  void AiToItem() override;

  InputStep takeInput(Token& token) override;
  void forgetInput() override;
  std::string question() const override;
  std::optional<std::string> defaultInput() const override;
  Texts inputWords() override;
  void listInput(std::string_view text) override;
  void showHelp(std::string_view text) override;
  void logValue() override;

 private:
  // What the words of one specification change; "<<<" brings it back.
  struct Progress {
    Action action = Action::None;
    bool isSelecting = false;  // the next values tell the row to begin at
    std::size_t position = 0;  // that row; the number of rows: at the end
  };

  void makeEditors();
  std::size_t columns() const { return editors_.size(); }
  Texts columnValues(std::size_t column) const;
  std::string columnName(std::size_t column) const;
  bool mustNameAction() const { return isActionRequired_ && now_.action == Action::None; }
  bool isAtRowBegin() const { return row_.empty() && !now_.isSelecting && !group_.isPending(); }

  void begin();
  InputStep complete();
  InputStep giveUp(TokenKind kind);
  InputStep refuse(const std::string& message) {
    QuMsgAppend(message);
    return {this, InputResult::Refused};
  }
  InputStep expectMore() { return {this, InputResult::MoreExpected}; }
  InputStep takeParenthesis(Token& token);
  std::optional<InputStep> takeKeyword(Token& token);
  InputStep takeAction(Action action, Token& token);
  InputStep takeGroup(Token& token);
  InputStep takeValue(Token& token);
  InputStep takeBeginning(Token& token);
  void useDefaultAction();

  bool matches(std::size_t column, const std::string& given, const std::string& value) const;
  std::vector<std::size_t> rowsLike(const Texts& given) const;
  void applyRow(const Texts& row);
  void listRows() const;

  std::vector<Texts> rows_;
  Action defaultAction_ = Action::Include;
  bool isActionRequired_ = false;
  std::vector<std::unique_ptr<Item>> editors_;  // an input field for each column

  // While words are taken.
  bool isUnderWay_ = false;
  bool isOpen_ = false;              // in parentheses
  bool isSpecificationNew_ = false;  // none of its words was taken yet
  std::vector<Texts> before_;        // the rows, should the command be given up
  Progress now_;
  Progress atSpecification_;
  Texts row_;  // the values so far
  NumberGroup group_;
};

bool Matrix::setAttribute(Attribute attribute, const AttributeValue& given) {
  if (!Item::setAttribute(attribute, given)) return false;
  if (attribute != Attribute::Action) return true;
  for (const std::string& word : action) {
    constexpr std::string_view words[] = {"EXCLUDE",   "INCLUDE",  "INSERT", "ONLY",
                                          "OVERWRITE", "REQUIRED", "NONE"};
    const int place = CsArrAbbrev(words, word);
    if (place < 0) return false;
    if (place < 5) defaultAction_ = static_cast<Action>(place + 1);
    // These two begin at a row that must be named; without one, new rows come last.
    if (place == 2 || place == 4) defaultAction_ = Action::Include;
    if (place == 6) defaultAction_ = Action::None;
    if (place > 4) isActionRequired_ = true;
  }
  return true;
}

// ---- Columns

void Matrix::makeEditors() {
  if (!editors_.empty()) return;
  constexpr std::size_t mostColumns = 10;
  const std::size_t labels = label.empty() ? 0 : label.size() - 1;
  if (labels != ident.size())
    QuMsgAppend(
        "The number of Idents and Labels do not match in Matrix\n"
        "The first Label identifies is assigned to the box itself\n"
        "The remaining Labels must match Idents one for one\n");
  if (std::max(labels, ident.size()) > mostColumns)
    QuMsgAppend("Too many columns in Matrix.\nThe maximal number of columns in a Matrix is: " +
                std::to_string(mostColumns) + "\n");
  if (!prompt.empty() && prompt.size() != ident.size()) {
    QuMsgAppend(
        "Illegal number of Prompts in Matrix. The number of Prompts and Idents must be equal.\n"
        "The Prompts are ignored.\n");
    prompt.clear();
  }
  QuMsgEmit(MessageClass::Error);

  for (std::size_t i = 0; i < std::min({labels, ident.size(), mostColumns}); ++i) {
    const ValueType kind = i < columnTypes.size() ? columnTypes[i] : ValueType::Text;
    std::unique_ptr<Item> editor = QuItemNewDetached(*this, ItemType::InputField, kind);
    editor->label = {label[i + 1]};
    if (length > 0) editor->length = length;
    if (isNumeric(kind) && i < bounds.size()) editor->bounds = {bounds[i]};
    editors_.push_back(std::move(editor));
  }
}

Texts Matrix::columnValues(std::size_t column) const {
  Texts values;
  for (const Texts& row : rows_) values.push_back(row[column]);
  return values;
}

std::string Matrix::columnName(std::size_t column) const {
  if (column < prompt.size()) return prompt[column];
  return column + 1 < label.size() ? label[column + 1] : name();
}

// ---- Values

void Matrix::ItemToAi() {
  makeEditors();
  for (std::size_t i = 0; i < columns(); ++i) {
    if (rows_.empty()) {
      XSUNDF(ident[i]);
    } else if (QuAiPutVecFromText(ident[i], editors_[i]->valueType, columnValues(i)) != 0) {
      reportValueError("MatrixItemToAi, column " + std::to_string(i + 1));
      return;
    }
  }
}

void Matrix::AiToItem() {
  makeEditors();
  rows_.clear();
  if (!appDef) return;
  std::vector<Texts> rows;
  for (std::size_t i = 0; i < columns(); ++i) {
    Texts values;
    const int status = QuAiGetVecAsText(ident[i], editors_[i]->valueType, values);
    if (status != 0) {
      if (status != 1) reportValueError("MatrixAiToItem, column " + std::to_string(i + 1));
      return;
    }
    if (i == 0) rows.resize(values.size());
    if (values.size() != rows.size()) {
      QuMsgEmit(MessageClass::Error, "Error in Matrix: " + name() + ".     Ident: " + ident[i] +
                                         "\nAll columns in a matrix must have same length\n");
      return;
    }
    for (std::size_t row = 0; row < rows.size(); ++row) rows[row].push_back(values[row]);
  }
  rows_ = std::move(rows);
}

// ---- Rows

bool Matrix::matches(std::size_t column, const std::string& given, const std::string& value) const {
  if (CsHasWild(given)) return CsWildMatch(given, value);
  const Texts one{value};
  switch (editors_[column]->valueType) {
    case ValueType::Real:
      return !CsArrEqReal(given, one).empty();
    case ValueType::Integer:
    case ValueType::Double:
      return !CsArrEqDbl(given, one).empty();
    default:
      return CsEqualNc(given, value);
  }
}

// The rows that begin with these values. Those that have exactly them come before those that only
// match patterns.
std::vector<std::size_t> Matrix::rowsLike(const Texts& given) const {
  std::vector<std::size_t> equal, like;
  for (std::size_t row = 0; row < rows_.size(); ++row) {
    if (std::equal(given.begin(), given.end(), rows_[row].begin())) equal.push_back(row);
    bool isLike = true;
    for (std::size_t i = 0; i < given.size() && isLike; ++i)
      isLike = matches(i, given[i], rows_[row][i]);
    if (isLike) like.push_back(row);
  }
  return equal.empty() ? like : equal;
}

void Matrix::applyRow(const Texts& row) {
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

void Matrix::listRows() const {
  if (rows_.empty()) {
    QuHelpLine("No values have been entered.");
    return QuMsgEmit(MessageClass::Information);
  }
  constexpr int gap = 3;
  std::vector<Texts> lines(rows_.size() + 1);
  std::vector<int> widths;
  for (std::size_t i = 0; i < columns(); ++i) {
    Texts values{label[i + 1]};
    for (const std::string& value : columnValues(i)) values.push_back(CsQuoteBl(value));
    widths.push_back(CsArrMaxLen(values));
    for (std::size_t row = 0; row < values.size(); ++row) lines[row].push_back(values[row]);
  }
  for (const Texts& each : lines) QuHelpLine(trimEnd(CsJoinCols(each, widths, gap)));
  QuMsgEmit(MessageClass::Information);
}

// ---- Line mode

// Without AppDef a command begins with an empty table.
void Matrix::begin() {
  isUnderWay_ = true;
  before_ = rows_;
  if (!appDef) rows_.clear();
}

InputStep Matrix::complete() {
  isUnderWay_ = false;
  forgetInput();
  return {this, InputResult::Complete};
}

void Matrix::forgetInput() {
  if (isUnderWay_) rows_ = std::move(before_);
  isUnderWay_ = isOpen_ = isSpecificationNew_ = false;
  before_.clear();
  row_.clear();
  group_.clear();
  now_ = atSpecification_ = {};
}

InputStep Matrix::giveUp(TokenKind kind) {
  if (kind == TokenKind::Abort || !isOpen_ || isSpecificationNew_) {
    forgetInput();
    return {this, InputResult::Complete};
  }
  QuJnlDiscard(Discard::Group);
  row_.clear();
  group_.clear();
  now_ = atSpecification_;
  isSpecificationNew_ = true;
  return expectMore();
}

InputStep Matrix::takeInput(Token& token) {
  makeEditors();
  if (givesUp(token.kind)) return giveUp(token.kind);
  if (!isUnderWay_) begin();
  if (takesDefault(token.kind)) {
    if (mustNameAction()) return takeAction(defaultAction_, token);
    token.journal = isOpen_ ? ")" : "( )";
    return complete();
  }
  if (isOpen_ && isSpecificationNew_) {
    QuJnlAddGroup(this);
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

InputStep Matrix::takeParenthesis(Token& token) {
  if (token.kind == TokenKind::Close) {
    if (!isOpen_) token.journal = "( )";
    if (now_.action == Action::Only) rows_.clear();  // nothing but nothing
    return complete();
  }
  if (now_.action != Action::None && !isOpen_)
    return refuse("Paranthesis cannot be set after first input.\n");
  if (isOpen_) {
    QuMsgEmit(MessageClass::Information, "Repeated use of selection start ignored: (\n");
    token.journal.clear();
  }
  isOpen_ = isSpecificationNew_ = true;
  return expectMore();
}

// Only words without quotes are keywords; a value that looks like one is quoted.
std::optional<InputStep> Matrix::takeKeyword(Token& token) {
  if (token.kind != TokenKind::Name && token.kind != TokenKind::Word) return std::nullopt;
  if (now_.isSelecting && CsArrFindNc(token.text, columnValues(0)) >= 0) return std::nullopt;
  std::vector<std::string_view> keywords(std::begin(actionWords), std::end(actionWords));
  const bool offersGroup = columns() == 1 && !now_.isSelecting && !mustNameAction();
  if (offersGroup) keywords.push_back("GROUP");

  constexpr int ambiguous = -1;
  const int place = CsArrAbbrev(keywords, token.text);
  if (place == ambiguous) return refuse("Ambiguous input: " + token.typed + "\n");
  if (place < 0) return std::nullopt;
  if (place < static_cast<int>(std::size(actionWords)))
    return takeAction(static_cast<Action>(place + 1), token);
  useDefaultAction();
  group_.begin();
  token.journal = "GROUP";
  return expectMore();
}

InputStep Matrix::takeAction(Action given, Token& token) {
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

void Matrix::useDefaultAction() {
  if (now_.action != Action::None) return;
  now_.action = defaultAction_;
  QuJnlAdd(TokenKind::Word, wordOf(now_.action), this);
}

InputStep Matrix::takeGroup(Token& token) {
  if (!group_.take(token)) return {this, InputResult::Refused};
  if (!group_.isComplete()) return expectMore();
  Texts values;
  Item& editor = *editors_.front();
  for (double number : group_.values()) {
    Token each;
    each.kind = TokenKind::Real;
    const bool isWhole = editor.valueType == ValueType::Integer && number == std::trunc(number);
    each.text = isWhole ? std::to_string(static_cast<long long>(number)) : CsFromDble(number);
    each.typed = each.text;
    if (editor.takeInput(each).result == InputResult::Refused) {
      values.clear();
      break;
    }
    values.push_back(*editor.value());
  }
  if (values.empty()) {
    group_.takeBackStep();
    return {this, InputResult::Refused};
  }
  group_.clear();
  for (const std::string& value : values) applyRow({value});
  isSpecificationNew_ = true;
  return isOpen_ ? expectMore() : complete();
}

InputStep Matrix::takeValue(Token& token) {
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
InputStep Matrix::takeBeginning(Token& token) {
  const std::size_t column = row_.size();
  Texts given = row_;
  given.push_back(token.text);
  if (rowsLike(given).empty()) {
    const Texts values = columnValues(column);
    if (const int place = CsArrAbbrev(values, token.text); place >= 0)
      given.back() = values[static_cast<std::size_t>(place)];
  }
  const std::vector<std::size_t> rows = rowsLike(given);
  if (rows.empty()) return refuse(token.typed + " does not match anything.\n");
  if (given.size() == columns() && rows.size() > 1) {
    QuMsgAppend("Ambiguous match:");
    for (const std::string& value : given) QuMsgAppend("   " + value);
    return refuse("\n");
  }
  if (!isNumeric(editors_[column]->valueType)) token.journal = quoteAlways(given.back());
  row_ = std::move(given);
  if (row_.size() < columns()) return expectMore();
  now_.position = rows.front();
  now_.isSelecting = false;
  row_.clear();
  isSpecificationNew_ = true;
  return expectMore();
}

std::string Matrix::question() const {
  const std::string text = columnName(row_.size());
  if (mustNameAction()) return text + " (Select Action)";
  if (group_.isPending()) return text + group_.question();
  if (now_.isSelecting)
    return text + (now_.action == Action::Insert ? " (Insert Before)" : " (Overwrite at)");
  constexpr const char* endings[] = {" (Include)", " (Exclude)", " (Include)",
                                     " (Insert)",  " (Only)",    " (Overwrite)"};
  const Action shown = now_.action == Action::None ? defaultAction_ : now_.action;
  return text + endings[static_cast<std::size_t>(shown)];
}

std::optional<std::string> Matrix::defaultInput() const {
  if (mustNameAction())
    return defaultAction_ == Action::None ? std::nullopt : std::optional(wordOf(defaultAction_));
  if (!isAtRowBegin()) return std::nullopt;
  const bool keepsRows = now_.action == Action::None && appDef && !rows_.empty();
  return isOpen_ || keepsRows ? std::optional<std::string>(")") : std::nullopt;
}

Texts Matrix::inputWords() {
  makeEditors();
  if (now_.isSelecting) return columnValues(row_.size());
  if (!isAtRowBegin()) return {};
  Texts words{isOpen_ ? ")" : "("};
  words.insert(words.end(), std::begin(actionWords), std::end(actionWords));
  if (columns() == 1 && !mustNameAction()) words.push_back("GROUP");
  return words;
}

void Matrix::listInput(std::string_view text) {
  makeEditors();
  if (group_.isPending()) return group_.listInput();
  if (isAtRowBegin()) {
    QuHelpLine(isOpen_ || now_.action != Action::None
                   ? "Please select between the actions:"
                   : "Please type ( or select between the actions:");
    QuHelpLine("     INCLUDE  EXCLUDE  ONLY  INSERT-BEFORE  OVERWRITE  LIST");
    if (mustNameAction()) return;
  }
  const std::size_t column = row_.size();
  if (column >= columns()) return;
  if (now_.isSelecting)
    QuHelpLine("Please specify " + columnName(column) + " of value to " +
               (now_.action == Action::Insert ? "insert before." : "be overwritten."));
  else
    editors_[column]->listInput(text);
}

void Matrix::showHelp(std::string_view text) {
  makeEditors();
  showMatrixHelp(columns());
  if (row_.size() < columns()) editors_[row_.size()]->showHelp(text);
}

// The resulting table, whatever led to it.
void Matrix::logValue() {
  makeEditors();
  QuJnlAdd(TokenKind::Open, "(", this);
  QuJnlAdd(TokenKind::Word, "ONLY", this);
  for (const Texts& row : rows_) {
    if (columns() > 1) QuJnlAdd(TokenKind::NewLine, {}, this);
    for (std::size_t i = 0; i < row.size(); ++i)
      QuJnlAdd(TokenKind::Quoted,
               isNumeric(editors_[i]->valueType) ? quoteToken(row[i]) : quoteAlways(row[i]), this);
  }
  QuJnlAdd(TokenKind::Close, ")", this);
}

}  // namespace

std::unique_ptr<Item> makeMatrix() { return std::make_unique<Matrix>(); }

}  // namespace korvelt

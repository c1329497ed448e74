#include <algorithm>

#include "base/keywords.h"
#include "base/text_list.h"
#include "ui/activation/activation.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/fields/item_factory.h"
#include "ui/fields/item_kinds.h"
#include "ui/help/help.h"
#include "ui/journal/journal.h"
#include "ui/tokens/quote_token.h"
#include "ui/tokens/tokens.h"
#include "ui/tokens/words.h"

namespace korvelt {
namespace {

// A list of names, each with a value. The fill callback gives the names. In line mode the values
// are asked one by one; with Select a name is typed first, then its value.
class ValueList : public Item {
 public:
  ValueList() : Item(ItemType::PFListBox) { height = 6; }
  ValueList(const ValueList& other) : Item(other), names_(other.names_), values_(other.values_) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<ValueList>(*this); }

  void ItemToAi() override;
  void AiToItem() override;
  void VecAiToItem() override;
  std::string whatIsMissing() const override;
  Strings values() const override { return values_; }
  void setValues(const Strings& values) override { values_ = values; }
  const Strings& offered() const override { return names_; }
  std::vector<Item*> editors() override { return {&editor()}; }

  InputStep takeInput(Token& token) override;
  bool isHalfEntered() const override { return row_.has_value(); }
  void forgetInput() override { row_.reset(); }
  std::string question() const override;
  std::optional<std::string> defaultInput() const override;
  Strings inputWords() override { return row_ || !select ? Strings() : names_; }
  void listInput(std::string_view text) override;
  void showHelp(std::string_view text) override;
  void logValue() override;

 private:
  // The row whose value comes next; none while a name is asked.
  std::optional<std::size_t> currentRow() const {
    return row_ || select || names_.empty() ? row_ : std::optional<std::size_t>(0);
  }
  Item& editor();
  InputStep chooseRow(Token& token);
  InputStep takeValue(std::size_t row, Token& token);

  Strings names_;
  Strings values_;  // as many; empty where there is none
  std::unique_ptr<Item> editor_;
  std::optional<std::size_t> row_;
};

// The input field that checks the values.
Item& ValueList::editor() {
  if (!editor_) {
    editor_ = QuItemNewDetached(*this, ItemType::InputField, valueType);
    if (length > 0) editor_->length = length;
    if (isNumeric(valueType)) editor_->bounds = bounds;
  }
  return *editor_;
}

// ---- Values

void ValueList::ItemToAi() {
  const bool allBlank = std::all_of(values_.begin(), values_.end(), CsIsBlank);
  if (allBlank || !QuAiPutVecFromText(key(), valueType, values_)) XSUNDF(key());
}

void ValueList::AiToItem() {
  values_.clear();
  if (!appDef) return;
  if (QuAiGetVecAsText(key(), valueType, values_).isError()) reportValueError("PFListBoxAiToItem");
}

void ValueList::VecAiToItem() {
  if (!appDef) values_.clear();
  names_.clear();
  if (QuAiGetVecAsText(key(), ValueType::Text, names_).isError())
    reportValueError("PFListBoxVecAiToItem");
  if (names_.empty()) values_.clear();  // what the list showed is no longer there
  if (!values_.empty() && values_.size() != names_.size()) {
    QuMsgEmit(MessageKind::Error, "Error in PFListBox: " + name() + ".     Ident: " + key() +
                                      "\nAll columns in a PFListBox must have same length\n");
    names_.clear();
  }
  values_.resize(names_.size());
}

std::string ValueList::whatIsMissing() const {
  if (!isNumeric(valueType) || std::all_of(values_.begin(), values_.end(), CsIsBlank)) return {};
  const auto blank = std::find_if(values_.begin(), values_.end(), CsIsBlank);
  if (blank == values_.end()) return {};
  return name() + ": There is no value for " +
         names_[static_cast<std::size_t>(blank - values_.begin())] + ".\n";
}

// ---- Line mode

InputStep ValueList::takeInput(Token& token) {
  if (givesUp(token.kind)) {
    row_.reset();
    return {this, InputResult::Complete};
  }
  if (names_.empty()) {
    if (!takesDefault(token.kind) && token.kind != TokenKind::Close)
      return refuse("There is nothing to select.\n");
    token.journal = ")";
    return {this, InputResult::Complete};
  }
  const std::optional<std::size_t> row = currentRow();
  return row ? takeValue(*row, token) : chooseRow(token);
}

InputStep ValueList::chooseRow(Token& token) {
  const int place = isWord(token.kind) ? abbreviatedName(names_, token.text) : noMatch;
  if (place == ambiguousMatch) return refuse("Ambiguous input: " + token.typed + "\n");
  if (place < 0) return refuse("Input: " + token.typed + " does not match alternative list.\n");
  row_ = static_cast<std::size_t>(place);
  token.journal = quoteAlways(names_[*row_]);
  return expectMore();
}

InputStep ValueList::takeValue(std::size_t row, Token& token) {
  if (takesDefault(token.kind)) {
    token.journal = quoteToken(values_[row]);
  } else {
    Item& field = editor();
    field.label = {names_[row]};
    if (field.takeInput(token).result == InputResult::Refused) return {this, InputResult::Refused};
    values_[row] = *field.value();
  }
  if (!isNumeric(valueType)) token.journal = quoteAlways(values_[row]);
  row_ = row + 1;
  if (!select && *row_ < names_.size()) return expectMore();
  row_.reset();
  return {this, InputResult::Complete};
}

std::string ValueList::question() const {
  const std::optional<std::size_t> row = currentRow();
  return row ? names_[*row] : Item::question();
}

std::optional<std::string> ValueList::defaultInput() const {
  if (names_.empty()) return ")";
  const std::optional<std::size_t> row = currentRow();
  if (!row || CsIsBlank(values_[*row])) return std::nullopt;
  return values_[*row];
}

void ValueList::listInput(std::string_view text) {
  if (currentRow())
    editor().listInput(text);
  else
    QuWordListShow(QuWordList(text, names_), text);
}

void ValueList::showHelp(std::string_view text) {
  if (currentRow())
    editor().showHelp(text);
  else if (text.empty())
    QuHelpSelecting(false);
  else
    QuCbkHelpList(*this, text, names_, ValueType::Text);
}

// All values, or that of the row that was chosen.
void ValueList::logValue() {
  if (names_.empty()) QuJnlAdd(TokenKind::Close, ")", this);
  const Strings recorded = row_ ? Strings{values_[*row_]} : values_;
  for (const std::string& value : recorded)
    QuJnlAdd(TokenKind::Quoted, isNumeric(valueType) ? quoteToken(value) : quoteAlways(value),
             this);
}

}  // namespace

std::unique_ptr<Item> makePFListBox() { return std::make_unique<ValueList>(); }

}  // namespace korvelt

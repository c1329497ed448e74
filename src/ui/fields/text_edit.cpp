#include <utility>

#include "base/text.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/message_output.h"
#include "ui/dialogs/value_checks.h"
#include "ui/fields/field_help.h"
#include "ui/fields/item_kinds.h"
#include "ui/help/help.h"
#include "ui/journal/journal.h"
#include "ui/tokens/quote_token.h"
#include "ui/tokens/tokens.h"

namespace korvelt {
namespace {

// Lines of text. In line mode "(" opens them, each value replaces the line at the cursor, and ")"
// ends the text there. A value without "(" replaces the first line only.
class TextEdit : public Item {
 public:
  TextEdit() : Item(ItemType::TextEdit) {
    height = 5;
    length = 132;
    width = 40;
  }
  std::unique_ptr<Item> copy() const override {
    auto other = std::make_unique<TextEdit>(*this);
    other->forgetInput();
    return other;
  }

  void ItemToAi() override {
    if (lines_.empty())
      XSUNDF(key());
    else if (!QuAiPutVecFromText(key(), ValueType::Text, lines_))
      QuMsgEmit(MessageKind::Warning, "Error from TextEditItemtoAi\n");
  }
  void AiToItem() override;
  Strings values() const override { return lines_; }
  void setValues(const Strings& lines) override { lines_ = lines; }
  std::string whatIsMissing() const override;

  InputStep takeInput(Token& token) override;
  bool isHalfEntered() const override { return isOpen_; }
  void keepInput() override { before_.reset(); }
  void forgetInput() override {
    if (before_) lines_ = *std::exchange(before_, std::nullopt);
    close();
  }
  std::optional<std::string> defaultInput() const override;
  Strings inputWords() override;
  void listInput(std::string_view) override;
  void showHelp(std::string_view) override;
  void logValue() override;

 private:
  void takeLine(const std::string& text);
  InputStep takeDefault(Token& token);
  InputStep close() {
    isOpen_ = false;
    cursor_ = 0;
    return {this, InputResult::Complete};
  }

  Strings lines_;
  std::optional<Strings> before_;  // the lines, should the command be given up
  bool isOpen_ = false;
  std::size_t cursor_ = 0;
};

void TextEdit::AiToItem() {
  const ValueRead read = QuAiGetVecAsText(key(), ValueType::Text, lines_);
  if (read.isMissing()) {
    lines_.clear();
    if (appDef) defaultTexts.clear();
  } else if (!read) {
    QuMsgEmit(MessageKind::Warning, "Error from TextEditAiToItem\n");
  }
}

// Typed commands are checked line by line; a window hands over the whole text.
std::string TextEdit::whatIsMissing() const {
  for (const std::string& each : lines_)
    if (const std::string fault = whyNotStored(each); !fault.empty()) return fault;
  return {};
}

void TextEdit::takeLine(const std::string& text) {
  if (cursor_ == lines_.size())
    lines_.push_back(text);
  else
    lines_[cursor_] = text;
  ++cursor_;
}

InputStep TextEdit::takeDefault(Token& token) {
  token.journal = *defaultInput();
  if (isOpen_ && cursor_ == lines_.size()) return close();
  if (isOpen_) ++cursor_;
  isOpen_ = true;
  return expectMore();
}

InputStep TextEdit::takeInput(Token& token) {
  if (givesUp(token.kind)) return close();
  if (!before_) before_ = lines_;
  if (token.kind == TokenKind::Close && !isOpen_) QuJnlAdd(TokenKind::Open, "(", this);
  if (token.kind == TokenKind::Close || isOpen_) QuJnlAdd(TokenKind::NewLine, {}, this);
  if (takesDefault(token.kind)) return takeDefault(token);
  if (isWord(token.kind)) {
    if (const std::string fault = whyNotStored(token.text); !fault.empty()) return refuse(fault);
    if (upperCase) {
      token.text = CsUpper(token.text);
      token.journal = quoteAlways(token.text);
    }
    takeLine(token.text);
    return isOpen_ ? expectMore() : close();
  }
  if (token.kind == TokenKind::Open) {
    if (isOpen_) {
      QuMsgEmit(MessageKind::Information, "Repeated use of text input start ignored: (\n");
      token.journal.clear();
    }
    isOpen_ = true;
    return expectMore();
  }
  if (token.kind == TokenKind::Close) {
    lines_.resize(cursor_);
    return close();
  }
  return refuse(token.typed + " is not a proper text value\n");
}

std::optional<std::string> TextEdit::defaultInput() const {
  if (!isOpen_) return "(";
  return cursor_ < lines_.size() ? quoteAlways(lines_[cursor_]) : ")";
}

Strings TextEdit::inputWords() {
  Strings words;
  if (!isOpen_) words.push_back("(");
  if (cursor_ < lines_.size()) words.push_back(lines_[cursor_]);
  if (isOpen_) words.push_back(")");
  return words;
}

void TextEdit::listInput(std::string_view) {
  const std::string limit = " not longer than " + std::to_string(length) + " characters";
  QuHelpLine("<TEXT>" + (length > 0 ? limit : "") + ".");
}

void TextEdit::showHelp(std::string_view) {
  QuHelpHeader("Text input");
  explainField(*this);
  QuMsgAppend("\n");
  QuHelpLine("If more than one line is input, the text input must be opened with");
  QuHelpLine("a left paranthesis: ( and closed with a right paranthesis: )");
}

void TextEdit::logValue() {
  QuJnlAdd(TokenKind::Open, "(", this);
  for (const std::string& each : lines_) {
    QuJnlAdd(TokenKind::NewLine, {}, this);
    QuJnlAdd(TokenKind::Quoted, quoteAlways(each), this);
  }
  QuJnlAdd(TokenKind::NewLine, {}, this);
  QuJnlAdd(TokenKind::Close, ")", this);
}

}  // namespace

std::unique_ptr<Item> makeTextEdit() { return std::make_unique<TextEdit>(); }

}  // namespace korvelt

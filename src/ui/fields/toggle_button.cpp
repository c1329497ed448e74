#include "base/keywords.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/fields/item_kinds.h"
#include "ui/help/help.h"
#include "ui/journal/journal.h"
#include "ui/tokens/tokens.h"

namespace korvelt {
namespace {

constexpr std::string_view words[] = {"OFF", "ON"};

class ToggleButton : public Item {
 public:
  ToggleButton() : Item(ItemType::ToggleButton) {}
  std::unique_ptr<Item> copy() const override { return std::make_unique<ToggleButton>(*this); }

  std::optional<std::string> value() const override { return isOn_ ? "On" : "Off"; }

  bool setValue(std::string_view text) override {
    const int state = CsArrAbbrev(words, text);
    if (state >= 0) isOn_ = state == 1;
    return state >= 0;
  }

  void ItemToAi() override { XSPINT(key(), isOn_ ? 1 : 0); }

  void AiToItem() override {
    int state;
    const ValueRead read = XSGINT(key(), state);
    if (read) {
      isOn_ = state != 0;
      if (appDef) defaultTexts = {word()};
    } else if (read.isError()) {
      reportValueError("ToggleBtnAiToItem");
    }
  }

  void logValue() override { QuJnlAdd(TokenKind::Word, word(), this); }

  InputStep takeInput(Token& token) override {
    if (givesUp(token.kind)) return {this, InputResult::Complete};
    const bool byDefault = takesDefault(token.kind);
    const std::string given = byDefault ? defaultInput().value_or("") : token.text;
    if ((byDefault || isWord(token.kind)) && setValue(given)) {
      token.journal = word();
      return {this, InputResult::Complete};
    }
    const std::string shown = byDefault ? given : token.typed;
    std::string message = byDefault ? "Default value: " + shown + " does not match: ON or OFF.\n"
                                    : "Input: " + shown + " does not match: On or Off.\n";
    if (CsArrAbbrev(words, given) == ambiguousMatch) message += "Ambiguous input: " + shown + "\n";
    return refuse(message);
  }

  std::optional<std::string> defaultInput() const override {
    const auto given = Item::defaultInput();
    return given ? std::optional(CsUpper(*given)) : std::nullopt;
  }

  Strings inputWords() override { return {"ON", "OFF"}; }
  void listInput(std::string_view) override { QuHelpLine("Please select:  ON   or:  OFF"); }
  void showHelp(std::string_view text) override { listInput(text); }

 private:
  std::string word() const { return std::string(words[isOn_]); }

  bool isOn_ = false;
};

}  // namespace

std::unique_ptr<Item> makeToggleButton() { return std::make_unique<ToggleButton>(); }

}  // namespace korvelt

#include "base/keywords.h"
#include "ui/dialogs/activation.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/help/help.h"
#include "ui/items/item_kinds.h"
#include "ui/items/list_item.h"
#include "ui/line/quote_token.h"
#include "ui/line/tokens.h"
#include "ui/line/words.h"

namespace korvelt {
namespace {

// One value out of a list.
class ListBox : public ListItem {
 public:
  ListBox() : ListItem(ItemType::ListBox) { height = 6; }
  std::unique_ptr<Item> copy() const override { return std::make_unique<ListBox>(*this); }

  bool setAttribute(Attribute attribute, const AttributeValue& given) override {
    if (!ListItem::setAttribute(attribute, given)) return false;
    if (attribute == Attribute::Default && !defaultTexts.empty()) value_ = defaultTexts.front();
    return true;
  }

  std::optional<std::string> value() const override { return value_; }
  bool setValue(std::string_view text) override {
    value_ = text;
    return true;
  }

  void ItemToAi() override {
    if (!value_ || QuAiPutValFromText(key(), valueType, *value_) != 0) XSUNDF(key());
  }
  void AiToItem() override;
  void VecAiToItem() override;

  InputStep takeInput(Token& token) override;
  std::optional<std::string> defaultInput() const override;
  Strings inputWords() override { return offered(); }
  void listInput(std::string_view text) override {
    QuWordListShow(QuWordList(text, offered()), text);
  }
  void showHelp(std::string_view text) override {
    if (text.empty())
      QuHelpSelecting(false);
    else
      QuCbkHelpList(*this, text, offered(), valueType);
  }
  void takePicked(std::string_view text) override { applyAsDefault(std::string(text)); }

 private:
  // What the application gives is also what is offered next.
  void applyAsDefault(const std::string& text) {
    value_ = text;
    if (appDef) defaultTexts = {text};
  }

  std::optional<std::string> value_;
};

void ListBox::AiToItem() {
  std::string text;
  const int status = QuAiGetValAsText(key(), valueType, text);
  if (status != 0 && status != noValue)
    reportValueError("ListBoxAiToItem");
  else if (appDef && status == 0)
    applyAsDefault(text);
  else if (appDef)
    value_.reset();
}

void ListBox::VecAiToItem() {
  if (const int status = loadOffered(); status != 0 && status != noValue) {
    reportValueError("ListBoxVecAiToItem");
    return;
  }
  const Strings& values = loaded();
  const auto isOffered = [&](const std::string& text) {
    return CsArrAbbrev(values, text) != noMatch;
  };
  if (appDef || (lastAsDef && value_ && isOffered(*value_))) return;
  if (!defaultTexts.empty() && isOffered(defaultTexts.front()))
    value_ = defaultTexts.front();
  else if (lastAsDef && !values.empty())
    value_ = values.front();
}

// The last value does not come back when it has left the list.
std::optional<std::string> ListBox::defaultInput() const {
  if (!value_ || CsArrAbbrev(loaded(), *value_) >= 0) return Item::defaultInput();
  return defaultTexts.empty() ? std::nullopt : std::optional(defaultTexts.front());
}

InputStep ListBox::takeInput(Token& token) {
  if (givesUp(token.kind)) return {this, InputResult::Complete};
  const bool byDefault = takesDefault(token.kind);
  const std::string given = byDefault ? defaultInput().value_or("") : token.text;
  const Strings& values = offered();
  const int place = byDefault || isWord(token.kind) ? CsArrAbbrev(values, given) : noMatch;
  if (place >= 0) {
    value_ = values[static_cast<std::size_t>(place)];
    token.journal = quoteToken(*value_);
    return {this, InputResult::Complete};
  }
  if (values.empty()) return refuse("There is nothing to select.\n");
  if (place == ambiguousMatch) return refuse("Ambiguous input: " + token.typed + "\n");
  if (byDefault) return refuse("Default value does not match alternative list\n");
  return refuse("Input: " + token.typed + " does not match alternative list\n");
}

}  // namespace

std::unique_ptr<Item> makeListBox() { return std::make_unique<ListBox>(); }

}  // namespace korvelt

#include "ui/items/command_input.h"

#include <algorithm>

#include "base/keywords.h"
#include "base/text.h"
#include "ui/dialogs/message_output.h"
#include "ui/dialogs/number_texts.h"
#include "ui/items/command_stack.h"
#include "ui/items/item_queries.h"
#include "ui/items/next_input.h"
#include "ui/items/offered_items.h"
#include "ui/tokens/quote_token.h"
#include "ui/tokens/words.h"

namespace korvelt {
namespace {

// An item can offer END as its default.
bool defaultEndsLoop(const Item& item) {
  return !item.loop.empty() && !item.defaultTexts.empty() &&
         CsEqualNc(item.defaultTexts.front(), item.loop);
}

// The child whose word ":" enters.
Item* defaultChild(Item& menu) {
  const auto selectable = [](Item* child) {
    return child && QuItemSelectable(*child) ? child : nullptr;
  };
  if ((menu.appDef || menu.lastAsDef) && menu.choice) {
    if (Item* child = selectable(menu.choice)) return child;
    if (menu.appDef) return nullptr;
  }
  if (!menu.defaultTexts.empty())
    if (Item* child = QuItemChildByLabel(menu, menu.defaultTexts.front(), true)) return child;
  if (!menu.lastAsDef) return nullptr;
  const std::vector<Item*> offered = offeredItems(menu, true);
  return offered.empty() ? nullptr : offered.front();
}

InputStep choose(Item& menu, Item& child, Token& token) {
  token.journal = quoteToken(QuWordUpper(child.name()));
  if (child.type == ItemType::DialogBox && commandStack().holds(child))
    return {&child, InputResult::Refused};
  menu.choice = &child;
  return {&child, InputResult::Moved};
}

// The words of the menu that the token stands for: the exact one, else all that it fits.
std::vector<Item*> matchingItems(Item& menu, std::string_view given) {
  std::vector<Item*> matching;
  for (Item* item : offeredItems(menu)) {
    const std::string word = QuWordUpper(item->name());
    if (CsAbbrev(word, given) == Match::Exact) return {item};
    if (CsMatch(word, given)) matching.push_back(item);
  }
  return matching;
}

// Enters the value of a transparent alternative. What follows of several words is for its field.
InputStep enterValue(Item& field, Token& token) {
  InputStep step = QuTtyMenuItemInput(field, token);
  if (step.result == InputResult::MoreExpected) step.result = InputResult::Moved;
  return step;
}

// Chooses the alternative if its field takes the word.
std::optional<InputStep> tryValue(Item& menu, Item& alternative, Token& token) {
  Token attempt = token;
  const InputStep step = enterValue(*valueOfAlternative(alternative), attempt);
  if (step.result == InputResult::Refused) return std::nullopt;
  QuMsgDiscard();  // why the others did not take it
  token = attempt;
  token.journal = quoteValueAt(menu, token.journal);
  menu.choice = &alternative;
  return step;
}

// The word may be the value of a transparent alternative: of the one that knows it as a whole name,
// else of the first one that takes it.
std::optional<InputStep> chooseByValue(Item& menu, Token& token) {
  const auto match = [&](Item* each) { return valueOfAlternative(*each)->nameOnOffer(token.text); };
  std::vector<Item*> alternatives = transparentAlternatives(menu);
  std::ranges::stable_partition(alternatives,
                                [&](Item* each) { return match(each) == Match::Exact; });
  for (Item* each : alternatives) {
    const auto step = tryValue(menu, *each, token);
    // Where several names begin so, nobody means one of another list.
    if (step || match(each) == Match::Abbreviated) return step;
  }
  return std::nullopt;
}

// A word in quotes is rather a value than an alternative, and so is the whole name of an object
// that only abbreviates one.
InputStep chooseByWord(Item& menu, Token& token) {
  const std::vector<Item*> matching =
      isWord(token.kind) ? matchingItems(menu, QuWordNorm(token.text)) : std::vector<Item*>();
  const bool isObject = !matching.empty() && !QuItemChildByLabel(menu, token.text) &&
                        menu.nameOnOffer(token.text) == Match::Exact;
  if (token.kind == TokenKind::Quoted || isObject) {
    if (const auto step = chooseByValue(menu, token)) return *step;
    QuMsgDiscard();
  }
  if (matching.size() == 1) return choose(menu, *matching.front(), token);
  if (const auto step = chooseByValue(menu, token)) return *step;
  if (matching.empty()) {
    // Where only values can be typed, their fields have said why they refuse the word.
    if (transparentAlternatives(menu).empty() || !offeredItems(menu).empty())
      addReason("Input: " + token.typed + " does not match alternative list\n");
  } else {
    Strings words;
    for (const Item* item : matching) words.push_back(QuWordUpper(item->name()));
    QuMsgAppend("Ambiguous input: " + token.typed + "\n");
    QuMsgColumns(words);
  }
  return {&menu, InputResult::Refused};
}

InputStep chooseDefault(Item& menu, Token& token) {
  Item& child = *defaultChild(menu);
  Item* value = valueOfAlternative(child);
  if (!value) return choose(menu, child, token);
  menu.choice = &child;
  return enterValue(*value, token);
}

}  // namespace

bool choosesChild(const Item& item) {
  switch (item.type) {
    case ItemType::MenuBar:
    case ItemType::PullDown:
    case ItemType::FixedMenu:
    case ItemType::OptionMenu:
    case ItemType::RadioBox:
    case ItemType::TalvoDbs:
    case ItemType::TalvoJnl:
      return true;
    case ItemType::DialogBox:
    case ItemType::AttDialogBox:
    case ItemType::OptionButton:
    case ItemType::RadioButton:
      return item.select;
    case ItemType::Label:
      return item.select && item.line;
    default:
      return false;
  }
}

std::vector<Item*> transparentAlternatives(Item& menu) {
  std::vector<Item*> alternatives;
  if (menu.type == ItemType::RadioBox || menu.type == ItemType::OptionMenu)
    for (const auto& child : menu.children())
      if (QuItemSelectable(*child) && valueOfAlternative(*child))
        alternatives.push_back(child.get());
  return alternatives;
}

Item* valueOfAlternative(Item& alternative) {
  Item* next = alternative.transparent ? QuItemNextDefault(alternative) : nullptr;
  return next && QuItemIsBelow(*next, alternative) ? next : nullptr;
}

std::string quoteValueAt(Item& menu, const std::string& value) {
  return value.starts_with('\'') || matchingItems(menu, value).empty() ? value : quoteAlways(value);
}

std::optional<std::string> QuTtyDefault(Item& item) {
  if (!choosesChild(item)) return item.defaultInput();
  if (defaultEndsLoop(item)) return "END";
  Item* child = defaultChild(item);
  if (!child) return std::nullopt;
  if (Item* value = valueOfAlternative(*child)) return QuTtyDefault(*value);
  return QuWordUpper(child->name());
}

std::string shownDefault(Item& item, const std::string& value) {
  if (!choosesChild(item)) return shownValue(value, item.valueType);
  Item* child = defaultChild(item);
  Item* field = child ? valueOfAlternative(*child) : nullptr;
  return field ? shownDefault(*field, value) : value;
}

InputStep QuTtyMenuItemInput(Item& item, Token& token) {
  if (takesDefault(token.kind) && !QuTtyDefault(item)) {
    if (choosesChild(item)) return {&item, InputResult::MoreExpected};
    // The values that follow would answer the wrong questions.
    addReason("There is no default value\n");
    return {&item, InputResult::Refused};
  }
  if (!choosesChild(item)) return item.takeInput(token);
  if (givesUp(token.kind)) return {&item, InputResult::Complete};
  if (takesDefault(token.kind))
    return defaultEndsLoop(item) ? InputStep{&item, InputResult::BackToLoop}
                                 : chooseDefault(item, token);
  return chooseByWord(item, token);
}

}  // namespace korvelt

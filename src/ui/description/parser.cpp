#include "ui/description/parser.h"

#include "base/text.h"
#include "ui/description/attribute_values.h"
#include "ui/fields/item_factory.h"
#include "ui/fields/startup_dialog.h"
#include "ui/items/item_queries.h"

namespace korvelt {
namespace {

[[noreturn]] void syntaxError() { throw DescriptionError{"syntax error"}; }

bool standsWithoutLabel(ItemType type) {
  return type == ItemType::AttDialogBox || type == ItemType::FinalButtons ||
         type == ItemType::Separator;
}

// The child of this type with this label; case is ignored.
Item* findChild(const Item& parent, ItemType type, const std::string& label) {
  for (const auto& child : parent.children())
    if (child->type == type && CsEqualNc(child->name(), label)) return child.get();
  return nullptr;
}

void checkPlace(const Item& parent, ItemType child) {
  if (!LegalMenuChild(parent.type, child))
    throw DescriptionError{std::string(QuItemTypeName(child)) +
                           " cannot be a child of: " + std::string(QuItemTypeName(parent.type))};
}

}  // namespace

// Bounds how deep blocks and parentheses stand in each other, and with it the stack of calls.
class DescriptionParser::Depth {
 public:
  explicit Depth(int& depth) : depth_(depth) {
    if (++depth_ > 250) throw DescriptionError{"yacc stack overflow"};
  }
  ~Depth() { --depth_; }

 private:
  int& depth_;
};

std::string DescriptionParser::QuDescParse() {
  root_.application = expect(SignKind::Name);
  expect(':');
  if (at(WordClass::Startup)) startup();
  do statement();
  while (peek().kind != SignKind::End);
  return references_.removeUnresolved();
}

void DescriptionParser::startup() {
  root_.startup = &QuJnlDbsNew(root_, take().keyword->item);
  attributes(root_.startup);
}

void DescriptionParser::statement() {
  const Sign first = take();
  if (first.kind == SignKind::Include) return include();
  if (first.kind == SignKind::Name) {
    if (at('=')) return assignment(first.text);
    expect(':');
    return labelledBlock(first.text);
  }
  if (first.kind != SignKind::Keyword) syntaxError();
  switch (first.keyword->wordClass) {
    case WordClass::MenuBar:
      return menuBar();
    case WordClass::ToolBar:
      return toolBar();
    case WordClass::DefineList:
      return defineList();
    case WordClass::PopUp:
      throw DescriptionError{"The menu item PopUp is not yet implemented"};
    default:
      syntaxError();
  }
}

// Several MenuBar statements fill the one menu bar.
void DescriptionParser::menuBar() {
  if (!root_.menuBar) root_.menuBar = &QuMenuItemNew(*root_.mainWindow, ItemType::MenuBar);
  if (peek().kind == SignKind::Text) root_.menuBar->label = {take().text};
  attributes(root_.menuBar);
  block(*root_.menuBar);
}

void DescriptionParser::toolBar() {
  const std::string label = expect(SignKind::Text);
  Item* bar = findChild(*root_.mainWindow, ItemType::ToolBar, label);
  if (!bar) {
    bar = &QuMenuItemNew(*root_.mainWindow, ItemType::ToolBar);
    bar->label = {label};
  }
  attributes(bar);
  block(*bar);
}

void DescriptionParser::defineList() {
  Item& list = QuMenuItemNew(root_, ItemType::DefineList);
  list.label = {expect(SignKind::Text)};
  if (!atAttribute()) syntaxError();
  attributes(&list);
}

void DescriptionParser::labelledBlock(const std::string& label) {
  Item& parent = references_.beginBlock(label);
  firstOfBlock_ = nullptr;
  block(parent);
  if (!firstOfBlock_) throw DescriptionError{"There is no item in the block: " + label};
  references_.endBlock(label, *firstOfBlock_);
}

void DescriptionParser::block(Item& parent) {
  const Depth depth(depth_);
  expect('{');
  Item* last = nullptr;
  do last = element(parent, last);
  while (!takeIf('}'));
}

// One element of a block. A block inside it belongs to the item before it; that item is returned.
Item* DescriptionParser::element(Item& parent, Item* last) {
  if (at('{')) {
    block(last ? *last : parent);
    return last;
  }
  const Sign first = take();
  if (first.kind == SignKind::Include)
    include();
  else if (first.kind == SignKind::Name)
    assignment(first.text);
  else if (first.kind != SignKind::Keyword)
    syntaxError();
  else if (first.keyword->wordClass == WordClass::Item)
    return &item(*first.keyword, parent);
  else if (first.keyword->wordClass == WordClass::RefCopy)
    copyReference(parent);
  else if (first.keyword->wordClass == WordClass::RefJump)
    jumpReference(parent);
  else
    syntaxError();
  return last;
}

Item& DescriptionParser::item(const DescriptionWord& word, Item& parent) {
  if (word.item == ItemType::FixedMenu || word.item == ItemType::Slider)
    throw DescriptionError{"The menu item " + std::string(word.text) + " is not yet implemented"};

  Strings label;
  if (peek().kind == SignKind::Text || at('(')) label = texts();
  if (standsWithoutLabel(word.item) != label.empty())
    throw DescriptionError{std::string(describedName(word.item, word.value)) +
                           (label.empty() ? " must have a label." : " cannot have a label.")};

  // Statements that name the same menu fill one menu.
  Item* made =
      word.item == ItemType::PullDown ? findChild(parent, word.item, label.front()) : nullptr;
  if (!made) {
    checkPlace(parent, word.item);
    Item& place = word.item == ItemType::DialogBox ? dialogButton(parent) : parent;
    made = &QuMenuItemNew(place, word.item, word.value);
    made->label = std::move(label);
  }
  if (!firstOfBlock_) firstOfBlock_ = made;
  attributes(made);
  return *made;
}

void DescriptionParser::copyReference(Item& parent) {
  const Sign type = take();
  if (type.kind != SignKind::Keyword || type.keyword->wordClass != WordClass::Item) syntaxError();
  references_.addCopy(type.keyword->item, expect(SignKind::Name), parent, source_.line());
  attributes(nullptr);
}

void DescriptionParser::jumpReference(Item& parent) {
  const Sign type = take();
  if (type.kind != SignKind::Keyword || type.keyword->wordClass != WordClass::Item) syntaxError();
  if (parent.type != ItemType::OptionButton && parent.type != ItemType::PushButton &&
      parent.type != ItemType::RadioButton)
    throw DescriptionError{"Cannot set a RefJump on a menuitem of type: " +
                           std::string(QuItemTypeName(parent.type))};
  references_.addJump(type.keyword->item, expect(SignKind::Name), parent, source_.line());
}

void DescriptionParser::include() {
  // Nothing behind the file's name has been read yet: the next sign comes from the file.
  source_.include(expect(SignKind::Text));
}

void DescriptionParser::assignment(const std::string& variable) {
  expect('=');
  if (!variables_.set(variable, expression()))
    throw DescriptionError{"Too many variables. Cannot create " + variable};
}

void DescriptionParser::attributes(Item* target) {
  while (atAttribute()) {
    const DescriptionWord& word = *take().keyword;
    AttributeValue value = attributeValue(word);
    if (target)
      QuAttrSet(*target, word.attribute, value);
    else
      references_.addAttribute(word.attribute, std::move(value));
  }
}

AttributeValue DescriptionParser::attributeValue(const DescriptionWord& word) {
  switch (word.wordClass) {
    case WordClass::TextAttribute:
      return expect(SignKind::Text);
    case WordClass::ListAttribute:
      return texts();
    case WordClass::IntegerAttribute: {
      const Sign number = take();
      if (number.kind != SignKind::Integer) syntaxError();
      return number.integer;
    }
    case WordClass::PositionAttribute:
      return position();
    case WordClass::CallbackAttribute:
      return expect(SignKind::Name);
    case WordClass::IntervalAttribute:
      return intervals();
    default:
      return true;
  }
}

Strings DescriptionParser::texts() {
  if (!takeIf('(')) return {expect(SignKind::Text)};
  Strings list;
  do list.push_back(expect(SignKind::Text));
  while (takeIf(','));
  expect(')');
  return list;
}

Position DescriptionParser::position() {
  expect('(');
  const double x = expression();
  expect(',');
  const double y = expression();
  expect(')');
  return {static_cast<float>(x), static_cast<float>(y)};
}

std::vector<Interval> DescriptionParser::intervals() {
  if (!takeIf('(')) return {interval()};
  std::vector<Interval> list;
  do list.push_back(interval());
  while (takeIf(','));
  expect(')');
  return list;
}

// "[" and "]" belong to an end that is included, "<" and ">" to one that is not, "*" to none.
Interval DescriptionParser::interval() {
  Interval read;
  if (!takeIf('*')) {
    const bool included = takeIf('[');
    if (!included) expect('<');
    read.lower = {expression(), included};
  }
  expect(':');
  if (!takeIf('*')) {
    const double value = expression();
    const bool included = takeIf(']');
    if (!included) expect('>');
    read.upper = {value, included};
  }
  return read;
}

double DescriptionParser::expression() {
  double value = term();
  for (;;)
    if (takeIf('+'))
      value += term();
    else if (takeIf('-'))
      value -= term();
    else
      return value;
}

double DescriptionParser::term() {
  const Depth depth(depth_);
  if (takeIf('-')) return -term();
  if (takeIf('+')) return term();
  if (takeIf('(')) {
    const double value = expression();
    expect(')');
    return value;
  }
  const Sign sign = take();
  if (sign.kind == SignKind::Integer || sign.kind == SignKind::Real) return sign.real;
  const double* variable = sign.kind == SignKind::Name ? variables_.find(sign.text) : nullptr;
  if (!variable) syntaxError();
  return *variable;
}

const Sign& DescriptionParser::peek() {
  if (!peeked_) peeked_ = scanner_.next();
  return *peeked_;
}

Sign DescriptionParser::take() {
  Sign sign = peek();
  peeked_.reset();
  return sign;
}

bool DescriptionParser::at(WordClass word) {
  return peek().kind == SignKind::Keyword && peek().keyword->wordClass == word;
}

bool DescriptionParser::atAttribute() {
  return peek().kind == SignKind::Keyword && peek().keyword->wordClass >= WordClass::TextAttribute;
}

bool DescriptionParser::takeIf(char mark) {
  if (!at(mark)) return false;
  peeked_.reset();
  return true;
}

void DescriptionParser::expect(char mark) {
  if (!takeIf(mark)) syntaxError();
}

std::string DescriptionParser::expect(SignKind kind) {
  if (peek().kind != kind) syntaxError();
  return take().text;
}

}  // namespace korvelt

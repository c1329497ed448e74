#include "ui/items/item_types.h"

#include <initializer_list>

#include "base/text_list.h"

namespace korvelt {
namespace {

constexpr std::string_view typeNames[] = {
    "AttDialogBox", "DefineList",   "DialogBox",  "FinalButtons", "Fixedmenu", "InputField",
    "Label",        "ListBox",      "MainWindow", "Matrix",       "MenuBar",   "MenuButton",
    "MListBox",     "OptionButton", "OptionMenu", "PFListBox",    "PullDown",  "PushButton",
    "RadioBox",     "RadioButton",  "Root",       "Selection",    "Separator", "TalvoDbs",
    "TalvoJnl",     "Slider",       "TextEdit",   "ToggleButton", "ToolBar"};
static_assert(std::size(typeNames) == static_cast<std::size_t>(ItemType::ToolBar) + 1);

constexpr std::string_view valueNames[] = {"Integer",  "Real",    "Double", "Name",
                                           "Filename", "Dirname", "Text"};

bool isOneOf(ItemType type, std::initializer_list<ItemType> types) {
  for (ItemType each : types)
    if (each == type) return true;
  return false;
}

}  // namespace

std::string_view QuItemTypeName(ItemType type) { return typeNames[static_cast<int>(type)]; }

std::string_view QuValueTypeName(ValueType type) { return valueNames[static_cast<int>(type)]; }

std::string_view describedName(ItemType type, ValueType valueType) {
  return type == ItemType::InputField ? QuValueTypeName(valueType) : QuItemTypeName(type);
}

std::optional<ValueType> valueTypeNamed(std::string_view name) {
  const int place = CsArrFindNc(name, valueNames);
  if (place < 0) return std::nullopt;
  return static_cast<ValueType>(place);
}

bool LegalMenuChild(ItemType parent, ItemType child) {
  using enum ItemType;
  switch (child) {
    case AttDialogBox:
      return isOneOf(parent, {OptionButton, PushButton});
    case DialogBox:
      return isOneOf(parent, {FixedMenu, MenuBar, MenuButton, OptionButton, PullDown, PushButton});
    case FixedMenu:
    case MenuButton:
    case PullDown:
      return isOneOf(parent, {FixedMenu, MenuBar, PullDown});
    case MenuBar:
    case ToolBar:
      return parent == MainWindow;
    case OptionButton:
      return parent == OptionMenu;
    case PushButton:
      return isOneOf(parent, {AttDialogBox, DialogBox, Label, OptionButton, PullDown, RadioButton,
                              Selection, ToolBar});
    case RadioButton:
      return parent == RadioBox;
    case Separator:
      return isOneOf(parent, {AttDialogBox, DialogBox, FixedMenu, Label, OptionButton, PullDown,
                              RadioButton, Selection});
    case TalvoDbs:
    case TalvoJnl:
      return parent == Root;
    case DefineList:
    case MainWindow:
    case Root:
      return false;
    default:  // fields
      return isOneOf(parent,
                     {AttDialogBox, DialogBox, Label, OptionButton, RadioButton, Selection});
  }
}

}  // namespace korvelt

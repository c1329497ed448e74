// The kinds of items that menus and dialogs are made of.
// Code: item_types.cpp
#pragma once

#include <optional>
#include <string_view>

#include "ui/dialogs/value_types.h"

namespace korvelt {

enum class ItemType {
  AttDialogBox,  // groups fields inside a dialog
  DefineList,    // a named list of values that other items show
  DialogBox,
  FinalButtons,  // the row OK, Apply, Cancel ... at the foot of a dialog
  FixedMenu,     // named by the description language, refused by the loader
  InputField,    // one typed value
  Label,
  ListBox,  // one value out of a list
  MainWindow,
  Matrix,
  MenuBar,
  MenuButton,
  MListBox,  // any number of values out of a list
  OptionButton,
  OptionMenu,
  PFListBox,  // a list of names, each with a value
  PullDown,
  PushButton,
  RadioBox,
  RadioButton,
  Root,
  Selection,  // changes a set of selected objects: include, exclude, only ...
  Separator,
  TalvoDbs,  // the start-up dialog of a program with a database
  TalvoJnl,  // the start-up dialog of a program with a journal only
  Slider,    // named by the description language, refused by the loader
  TextEdit,
  ToggleButton,
  ToolBar
};

// The names that messages use.
std::string_view QuItemTypeName(ItemType type);
std::string_view QuValueTypeName(ValueType type);
// As a description names it: an input field goes by its value.
std::string_view describedName(ItemType type, ValueType valueType);

// The type with this name in any case.
std::optional<ValueType> valueTypeNamed(std::string_view name);

// Whether `child` may stand under `parent` in a description.
bool LegalMenuChild(ItemType parent, ItemType child);

}  // namespace korvelt

// What a description can say about an item. The attributes are plain members of every item; one
// table (attributes.cpp) tells which kinds of items accept which, and where each is kept.
//
// Code that builds items sets the members directly. QuMenuItemSetAttrib is for the attributes that
// do more than being remembered (Action creates buttons, List joins the item to its named lists),
// and for the description loader, which needs the refusals.
// Code: attributes.cpp
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "ui/items/item_types.h"

namespace korvelt {

class Item;

// In character widths and line heights of the dialog font.
struct Position {
  float x = 0;
  float y = 0;
};

enum class Attribute {
  Accel,
  Action,
  ActTxt,
  AppDef,
  Bitmap,
  Bounds,
  CbkAcc,
  CbkEch,
  CbkFil,
  CbkHlp,
  CbkPck,
  CbkUpd,
  Default,
  Delete,
  Exit,
  Filter,
  Graphics,
  Height,
  HelpKey,
  Ident,
  IfAppState,
  IfFlag,
  IfState,
  Init,
  Interrupt,
  JnlNewline,
  JnlReplace,
  LastAsDef,
  Length,
  Line,
  List,
  Loop,
  NoLabel,
  NoLog,
  NotFromList,
  Obsolete,
  PosGlob,
  PosInp,
  PosLab,
  Prompt,
  Return,
  Select,
  SetState,
  Tip,
  TopLabel,
  Transient,
  Transparent,
  Type,
  UpdateList,
  UpperCase,
  Validate,
  Width
};

// A flag is given as true.
using AttributeValue = std::variant<bool, int, std::string, Strings, Position,
                                    std::vector<Interval>, std::vector<ValueType>>;

inline constexpr std::size_t mostMatrixColumns = 10;

struct ItemAttributes {
  // Words. The first label names the item; a Matrix has further ones for its columns.
  Strings label;
  Strings prompt;   // asked in line mode instead of the label
  std::string tip;  // shown while the pointer rests on the item
  std::string topLabel;
  Strings bitmap;
  Strings helpKey;  // sections of the help file

  // Values.
  Strings ident;           // the name under which callbacks read and write the value
  Strings defaultTexts;    // Default
  bool appDef = false;     // the application defines the value; what it writes is kept
  bool lastAsDef = false;  // the last value is the next default
  ValueType valueType = ValueType::Text;
  std::vector<ValueType> columnTypes;  // of a Matrix; columns without one hold texts
  Strings filePatterns;                // Type of a file name field
  std::vector<Interval> bounds;
  int length = 0;  // the most characters a value may have
  bool upperCase = false;
  Strings list;         // the Idents of the named lists whose values are shown
  Strings notFromList;  // named lists whose values are refused
  bool filter = false;
  Strings action;  // FinalButtons, Selection, MListBox, Matrix

  // Callbacks. The action texts of an item and of all above it together make the text that a
  // callback gets.
  std::string actionText;
  std::string acceptCallback;
  std::string updateCallback;
  std::string fillCallback;
  std::string helpCallback;
  std::string pickCallback;
  std::string echoCallback;
  bool init = false;      // activating the item also updates the dialog
  Strings updateLists;    // named lists to fill again after an accept or update
  std::string interrupt;  // text of the Interrupt box while the callbacks run

  // When the item applies.
  Strings ifState;
  Strings ifAppState;
  Strings ifFlag;
  std::string setState;   // becomes the current state when the item is activated
  bool obsolete = false;  // only old command files may still use it
  bool validate = false;
  int validationState = -1;  // -1 valid, 0 not; other values belong to the callbacks

  // Line mode and journal.
  bool select = false;       // the children are chosen by word instead of asked one by one
  bool line = false;         // takes part in line mode although it would not
  bool graphics = false;     // windows only
  bool transparent = false;  // an alternative that is chosen by typing its value
  std::string loop;          // "End" while a LOOP stands at the item
  bool noLog = false;
  bool journalNewline = false;
  Strings journalReplace;  // the words that stand in the journal for all words so far

  // Buttons.
  bool closes = false;         // Delete: closes its dialog
  bool exits = false;          // Exit: the program's exit item
  bool returnKey = false;      // Return: what a completed dialog activates
  Item* jumpTarget = nullptr;  // the dialog it opens, when that stands elsewhere
  std::string accel;

  Item* choice = nullptr;  // the chosen child of a menu, RadioBox, OptionMenu ...

  // Layout.
  std::optional<Position> labelPosition;
  std::optional<Position> inputPosition;
  std::optional<Position> screenPosition;
  int width = 0;
  int height = 0;
  bool noLabel = false;
  bool transient = false;
};

// The name that messages use.
std::string_view QuAttrName(Attribute attribute);

// Gives an item an attribute; false when its kind does not accept the attribute or the value.
[[nodiscard]] bool QuMenuItemSetAttrib(Item& item, Attribute attribute,
                                       const AttributeValue& value);

}  // namespace korvelt

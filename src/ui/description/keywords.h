// The reserved words of the description language.
// Code: keywords.cpp
#pragma once

#include <optional>
#include <string_view>

#include "ui/items/attributes.h"

namespace korvelt {

// What a word begins, or for attributes what follows it.
enum class WordClass {
  DefineList,
  MenuBar,
  PopUp,
  ToolBar,
  RefCopy,
  RefJump,
  Startup,
  Item,
  TextAttribute,      // "a text"
  ListAttribute,      // "a text" or ("several", "texts")
  IntegerAttribute,   // 12
  PositionAttribute,  // (x, y + 1.4)
  CallbackAttribute,  // a name
  FlagAttribute,      // nothing
  IntervalAttribute   // <0:* or ([0:1], <0:*)
};

struct DescriptionWord {
  std::string_view text;
  WordClass wordClass;
  ItemType item = ItemType::Root;
  ValueType value = ValueType::Text;
  Attribute attribute = Attribute::Accel;
};

// The word with exactly this text; nothing when it is not reserved.
const DescriptionWord* QuDescKeyword(std::string_view text);

// The reserved word that differs from the text only in its letters' case.
const DescriptionWord* keywordInOtherCase(std::string_view text);

}  // namespace korvelt

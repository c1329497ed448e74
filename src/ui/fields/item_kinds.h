// One line for each class behind the kinds of items; only item_factory.cpp calls these. Each class
// stands in the file named beside it, out of sight: everybody else works with the virtual functions
// of Item.
#pragma once

#include <memory>

#include "ui/items/item.h"

namespace korvelt {

std::unique_ptr<Item> makeContainer(ItemType type);    // containers.cpp
std::unique_ptr<Item> makeInputField(ValueType type);  // input_field.cpp
std::unique_ptr<Item> makeTextEdit();                  // text_edit.cpp
std::unique_ptr<Item> makeToggleButton();              // toggle_button.cpp
std::unique_ptr<Item> makeRadioBox();                  // option_choice.cpp
std::unique_ptr<Item> makeOptionMenu();                // option_choice.cpp
std::unique_ptr<Item> makeListBox();                   // list_box.cpp
std::unique_ptr<Item> makeMListBox();                  // multi_list_box.cpp
std::unique_ptr<Item> makePFListBox();                 // value_list.cpp
std::unique_ptr<Item> makeMatrix();                    // matrix.cpp
std::unique_ptr<Item> makeSelection();                 // selection.cpp

}  // namespace korvelt

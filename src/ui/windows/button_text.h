// What stands on buttons, menu entries and options. Code: button_text.cpp
#pragma once

#include <string>

#include "ui/items/item.h"

namespace korvelt {

// The label, or that of the dialog behind the button; "..." follows when it opens one.
std::string buttonText(const Item& button);

}  // namespace korvelt

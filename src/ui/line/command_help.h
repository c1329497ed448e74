// The answers to "?" and "??" while a command is entered.
// Code: command_help.cpp
#pragma once

#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

// Lists what the item accepts now, or what of it matches `text`.
void showChoices(Item& item, std::string_view text);

// The help texts of what matches `text`, without it those of the item.
void showItemHelp(Item& item, std::string_view text);

}  // namespace korvelt

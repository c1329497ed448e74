// The menus that the environment itself adds to every program.
// Code: help_menu.cpp (HELP menu), debug_menu.cpp (callbacks of the Debug menu)
#pragma once

#include "ui/items/item.h"

namespace korvelt {

// Adds the HELP menu, after the help file was located, and files the callbacks of the Help and
// Debug menus.
void QuHelpMenu(Item& menuBar);
void QuDebugRegister();

}  // namespace korvelt

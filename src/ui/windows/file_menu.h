// What the environment adds to the File menu of every program in windows.
// Code: file_menu.cpp
#pragma once

#include "ui/items/item.h"

namespace korvelt {

// States that hide buttons of the main window, for a program that needs no command line or no
// clipboard. The menu offers them back.
inline constexpr const char *noCommandLine = "NoLinemodeToolbar",
                            *noClipboard = "NoClipboardToolbar";

void addFileMenu(Item& menuBar);

}  // namespace korvelt

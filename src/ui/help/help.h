// Help for the person at the terminal: the sections of the help file, and the general texts about
// line mode and expressions that the HELP menu shows. Code: help_file.cpp (sections),
// help_texts.cpp (general texts), help_menu.cpp (HELP menu, Debug menu and their callbacks)
#pragma once

#include <string>
#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

// Makes this the help file when it exists and none was found before.
void QuHelpLocate(const std::string& path);

// Shows the sections with these keys.
enum class HelpFound { No, Yes, NothingMore };
HelpFound QuHelpShow(const Texts& keys);

// Lines of a help text, added to the pending message.
void QuHelpHeader(std::string_view title);
void QuHelpSubheader(std::string_view title);
void QuHelpLine(std::string_view text);

// The text about choosing in line mode.
void QuHelpSelecting(bool withWildcards);

// Adds the HELP menu and files the callbacks of the Help and Debug menus.
void QuHelpMenu(Item& menuBar);
void QuDebugRegister();

}  // namespace korvelt

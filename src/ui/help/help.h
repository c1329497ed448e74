// Help for the person at the terminal: the sections of the help file, and the general texts about
// line mode and expressions that the HELP menu shows. Both are written in the same form:
//
//   ..KEY.. Note         begins a section of the help file; "%" begins a comment
//   ..HEADER.. A title   a line with the title; without one a closing line
//   ..SUBHEADER.. Title
//   ..ONLYLINE..         what follows is for line mode, ..ONLYGRAPHICS.. for windows,
//   ..ONLYOFF..          for both again
//   ..NO MORE..          nothing else is to be shown after this section
//
// Code: help_file.cpp (sections), help_lines.cpp (one line of help), help_texts.cpp (general
// texts). The HELP menu: menus/help_menu.h
#pragma once

#include <string>
#include <string_view>

#include "ui/dialogs/value_types.h"

namespace korvelt {

// Makes this the help file when it exists and none was found before.
void QuHelpLocate(const std::string& path);
bool hasHelpFile();

// Where the help is read.
enum class HelpPlace { Prompt, Window };

// Shows the sections with these keys.
enum class HelpFound { No, Yes, NothingMore };
HelpFound QuHelpShow(const Strings& keys, HelpPlace place);

// Adds a text in the form above to the pending message; false when it says that nothing else is to
// be shown.
bool addHelpText(std::string_view text, HelpPlace place = HelpPlace::Prompt);

// Lines of a help text, added to the pending message.
void QuHelpHeader(std::string_view title);
void QuHelpSubheader(std::string_view title);
void QuHelpLine(std::string_view text);

// The text about choosing in line mode.
void QuHelpSelecting(bool withWildcards);

}  // namespace korvelt

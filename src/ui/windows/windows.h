// The program in windows. session.cpp asks for them at the start; without them it runs in line
// mode.
//
//   menus.h          the menu bar of the main window
//   main_window.h    messages, command line, pictures
//   dialog_window.h  a dialog; item_view.h: one item in it
//   actions.h        where all that a person does ends
//
// Code: windows.cpp
#pragma once

#include <string>
#include <string_view>

#include "platform/desktop.h"

namespace korvelt {

// Opens the desktop; false, with the reason, when there is none. From now on messages come out in
// windows.
[[nodiscard]] bool openWindows(std::string_view program, std::string& whyNot);

// A box alone, for an error that leaves nothing to make windows of.
void showWithoutWindows(std::string_view title, std::string_view error);

// Start-up dialog, start callback, command file of the command line; then waits for the person.
[[noreturn]] void runWindows();

// Only while there are windows.
Desktop& desktop();

}  // namespace korvelt

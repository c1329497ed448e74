// Where all that a person does in windows ends. Each of these activates an item as line mode does,
// so checks, callbacks and journal are the same; then the model gets its save point, and everything
// that stands open shows the new state. While one runs, no other starts.
// Code: actions.cpp
#pragma once

#include <string>
#include <string_view>

#include "ui/items/item.h"

namespace korvelt {

class DialogWindow;

// Runs the callbacks of an item with the values of its dialog; false when they were refused.
bool act(Item& item);

// A button or menu entry was pressed: it acts, and opens or closes dialogs.
void press(Item& button);

// The person works with an item of an alternative: that one is meant.
void chooseAlternativeOf(Item& item);

void openDialog(Item& dialog);
bool isDialogOpen(Item& item);  // the one that the item stands in
// The same, and waits until it is closed; false when it was given up. Other windows wait.
bool runDialog(Item& dialog);

// The window of the dialog that the item stands in, once it has been opened.
DialogWindow* windowOf(Item& item);

// The help of an item, in a message box.
void explain(Item& item);

// Runs one line of the console as line mode does; gives the next prompt.
std::string runLine(std::string_view line);

// Shows the present state in all open dialogs, the menus and the main window.
void refreshWindows();

}  // namespace korvelt

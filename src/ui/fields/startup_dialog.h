// The dialog that every run begins with: prefix, name and status (New, Old) of the journal and the
// database. The description declares it with one line, TalvoDbs or TalvoJnl; the options PREFIX,
// NAME and STATUS answer it. line/startup_input.cpp or windows/startup_window.cpp runs it; then the
// journal (journal/journal.h) is opened under its name. Code: startup_dialog.cpp
#pragma once

#include <string>
#include <string_view>

#include "ui/items/root.h"

namespace korvelt {

// Builds the start-up item with its dialog below the root; the description's attributes then go to
// it through QuMenuItemSetAttrib.
Item& QuJnlDbsNew(Root& root, ItemType type);

// Prefix and name; the application's name without a start-up dialog.
std::string QuJnlDbsFilename(const Root& root);

// "New" or "Old".
std::string QuJnlDbsStatus(const Root& root);

// The same for a file that was chosen by browsing.
void QuJnlDbsSetStatus(std::string_view status);

// ".JNL" or ".jnl".
std::string QuJnlExt(const Root& root);

}  // namespace korvelt

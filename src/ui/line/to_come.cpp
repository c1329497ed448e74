// Stands in for command files, selections, expressions, help texts and the journal file until they
// are there; then this file goes.
#include <string>

#include "ui/dialogs/message_output.h"
#include "ui/expressions/expressions.h"
#include "ui/help/help.h"
#include "ui/items/selection.h"
#include "ui/journal/journal.h"
#include "ui/line/command_files.h"

namespace korvelt {

bool QuTtyCmdFile() { return false; }
bool QuTtyCmdFileOpen() { return false; }
void closeCommandFile() {}
void showCommandFiles() {}

int SelRunAction(Item&) { return 0; }
bool selectionIsOpen(const Item&) { return false; }

bool QuProgRun(std::string_view) { return false; }
void QuTtySymSetVar(std::string_view, std::string_view, double) {}

void QuHelpHeader(std::string_view title) { QuHelpLine(title); }
void QuHelpLine(std::string_view text) { QuMsgAppend("     " + std::string(text) + "\n"); }
void QuHelpSelecting(bool) {}

bool QuJnlOpen(const std::string&, bool) { return true; }
void QuJnlShowInput() {}

}  // namespace korvelt

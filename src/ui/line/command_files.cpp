#include "ui/line/command_files.h"

#include "ui/dialogs/message_output.h"

namespace korvelt {

bool QuTtyCmdFile() { return false; }
bool QuTtyCmdFileOpen() { return false; }
void closeCommandFile() {}
void showCommandFiles() { QuMsgEmit(MessageClass::Warning, "No input file is open.\n"); }

}  // namespace korvelt

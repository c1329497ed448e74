#include "ui/help/help.h"

namespace korvelt {

void QuHelpMenu(Item&) {}
void QuDebugRegister() {}

}  // namespace korvelt

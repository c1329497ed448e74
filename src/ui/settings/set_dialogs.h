// The dialogs of the Set menu, in which a person changes the standard settings. What they look like
// is described in app/menutext/settings.txt.
// Code: set_dialogs.cpp (which item shows which setting), line_options.cpp, print_options.cpp
#pragma once

#include <string_view>

#include "base/call_registry.h"

namespace korvelt {

// Files DACSET, the callback of all these dialogs and of the menu itself; once, at the start.
void DAREGC();
Answer DACSET(std::string_view action);

}  // namespace korvelt

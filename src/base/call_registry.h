// Routines filed under names, so that a menu or dialog description and other modules can call
// them. A filed routine gets a text (a dialog's action, or a name) and returns its status; for
// dialogs: 0 done, 1 keep the dialog open, -1 end the program. Names compare without regard to
// case.
#pragma once

#include <string_view>

namespace korvelt {

using Callback = int (*)(std::string_view action);

// Files a routine; filing a name again replaces its routine. 0, or 1 when there is no name.
int CbRegister(std::string_view name, Callback routine);

// The routine filed under the name; nullptr when there is none.
Callback CbAddress(std::string_view name);

// Calls the routine filed under the name and gives its status. 1 when none is filed.
[[nodiscard]] int CbCallByName(std::string_view name, std::string_view action, int& status);

}  // namespace korvelt

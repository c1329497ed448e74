// The View dialogs.
#pragma once

#include <string_view>

namespace korvelt {

// Their callback. After a change it has the last display drawn again (DISPLAY_REFRESH).
int PVVIEW(std::string_view action);

}  // namespace korvelt

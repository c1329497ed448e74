// The View dialogs.
#pragma once

#include <string_view>

#include "base/call_registry.h"

namespace korvelt {

// Their callback. After a change it has the last display drawn again (DISPLAY_REFRESH).
Answer PVVIEW(std::string_view action);

}  // namespace korvelt

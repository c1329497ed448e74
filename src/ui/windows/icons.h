// The small pictures on buttons, sharp at every size. Code: icons.cpp
#pragma once

#include <string_view>

#include "platform/picture.h"

namespace korvelt {

// By the name that a description gives in Bitmap; case is ignored. nullptr when there is none.
const Picture* iconNamed(std::string_view name);

}  // namespace korvelt

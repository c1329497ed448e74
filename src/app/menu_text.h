#pragma once

#include <string_view>

namespace korvelt {

// The built-in description of menus and dialogs, made from the texts in menutext/.
extern const std::string_view menuText;

}  // namespace korvelt

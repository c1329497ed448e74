// A push button of a window that isn't described as a dialog. Code: add_button.cpp
#pragma once

#include <functional>
#include <string_view>

#include "platform/desktop.h"

namespace korvelt {

Control& addButton(Window& window, std::string_view label, std::string_view tip,
                   std::function<void()> press);

}  // namespace korvelt

// SN curves of published design standards.
#pragma once

#include <string_view>

namespace korvelt {

// Gives a new model all of them. 0, or -1 after a message.
[[nodiscard]] int EFSNLB();

// Whether it is one of those whose standard corrects for the thickness; their thicknesses are in m.
bool EFSNST(std::string_view name);

}  // namespace korvelt

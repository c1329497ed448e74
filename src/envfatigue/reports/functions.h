#pragma once

#include <string>

namespace korvelt {

// Prints a wave spreading function: a power of cosine for directions `spacing` degrees apart. 0,
// also when the user has stopped the listing; 1 after a message.
[[nodiscard]] int EFPSPR(const std::string& name, double spacing);

}  // namespace korvelt

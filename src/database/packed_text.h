#pragma once

#include <cstdint>
#include <string_view>

namespace korvelt {

// Stores a text in a field of so many characters, four in a word: cut or filled with blanks, and
// "?" in the place of characters that a model cannot hold.
void packText(int32_t* field, std::string_view text, int length);

}  // namespace korvelt

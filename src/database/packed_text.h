#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace korvelt {

// Stores a text in a field of so many characters: cut or filled with blanks, and "?" in the place
// of characters that a model cannot hold.
void packText(std::span<int32_t> words, std::string_view text, int length);

}  // namespace korvelt

// Texts in integer words, as the model file holds them.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace korvelt {

// Packs four 7-bit characters into each word, the first into the highest byte; blanks fill up.
void UTPACK(std::span<std::int32_t> words, std::string_view text);
std::string UTUNPK(std::span<const std::int32_t> words);

// Stores a text in a field of so many characters, four in a word: cut or filled with blanks, and
// "?" in the place of characters that a model cannot hold.
void packText(int32_t* field, std::string_view text, int length);

}  // namespace korvelt

#include "base/packed_text.h"

#include <algorithm>

#include "base/text.h"

namespace korvelt {

void UTPACK(std::span<std::int32_t> words, std::string_view text) {
  std::size_t next = 0;
  for (std::int32_t& word : words) {
    word = 0;
    for (int i = 0; i < 4; ++i, ++next)
      word = word << 8 | ((next < text.size() ? text[next] : ' ') & 0x7f);
  }
}

std::string UTUNPK(std::span<const std::int32_t> words) {
  std::string text;
  text.reserve(words.size() * 4);
  for (std::int32_t word : words)
    for (int shift = 24; shift >= 0; shift -= 8) text += static_cast<char>(word >> shift & 0x7f);
  text.resize(trimEnd(text).size());
  return text;
}

void packText(int32_t* field, std::string_view text, int length) {
  const std::span words(field, (length + 3) / 4);
  text = text.substr(0, length);
  const auto isForeign = [](unsigned char letter) { return letter > '~'; };
  if (std::ranges::none_of(text, isForeign)) return UTPACK(words, text);
  std::string storable(text);
  std::ranges::replace_if(storable, isForeign, '?');
  UTPACK(words, storable);
}

}  // namespace korvelt

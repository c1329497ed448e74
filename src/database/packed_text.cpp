#include "database/packed_text.h"

#include <algorithm>
#include <string>

#include "base/record_files.h"

namespace korvelt {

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

#include "database/packed_text.h"

#include <algorithm>
#include <string>

#include "base/record_files.h"

namespace korvelt {

void packText(std::span<int32_t> words, std::string_view text, int length) {
  text = text.substr(0, length);
  const auto foreign = [](unsigned char letter) { return letter > '~'; };
  if (std::none_of(text.begin(), text.end(), foreign)) return UTPACK(words, text);
  std::string storable(text);
  std::replace_if(storable.begin(), storable.end(), foreign, '?');
  UTPACK(words, storable);
}

}  // namespace korvelt

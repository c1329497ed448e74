#include "base/plain_text.h"

namespace korvelt {

std::string withoutControls(std::string_view text, std::string_view harmless) {
  std::string plain(text);
  for (char& c : plain)
    if (static_cast<unsigned char>(c) < ' ' && harmless.find(c) == harmless.npos) c = ' ';
  return plain;
}

}  // namespace korvelt

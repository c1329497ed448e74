#include "ui/tokens/quote_token.h"

#include "base/plain_text.h"
#include "ui/tokens/tokens.h"

namespace korvelt {
namespace {

bool readsBackAsItStands(std::string_view value) {
  if (value.empty() || value.front() == '\'' || value.find("..") != value.npos ||
      value.find_first_of(" ()?#$!;:%@\\") != value.npos)
    return false;
  std::size_t position = 0;
  const Token token = QuTokenRead(value, position);
  return isWord(token.kind) && token.text == value;
}

}  // namespace

std::string quoteToken(std::string_view value) {
  std::string text = withoutControls(value);
  return readsBackAsItStands(text) ? text : quoteAlways(text);
}

std::string quoteAlways(std::string_view value) {
  if (value.empty()) return "' '";
  std::string quoted = "'";
  for (char c : withoutControls(value)) {
    quoted += c;
    if (c == '\'') quoted += c;
  }
  return quoted + '\'';
}

}  // namespace korvelt

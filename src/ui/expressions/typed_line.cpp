#include "ui/expressions/typed_line.h"

#include <utility>

#include "base/programs.h"
#include "ui/tokens/tokens.h"

namespace korvelt {

void QuTokenLine(std::string_view line) {
  std::size_t position = 0;
  for (;;) {
    Token token = QuTokenRead(line, position);
    if (token.kind == TokenKind::End) return;
    if (token.kind == TokenKind::Shell) {
      if (!token.text.empty()) CbShell(token.text);
      continue;
    }
    if (token.kind == TokenKind::Expression) token.journal = "% " + token.typed;
    QuTokenQueue(std::move(token));
  }
}

}  // namespace korvelt

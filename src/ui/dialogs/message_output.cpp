#include "ui/dialogs/message_output.h"

#include <algorithm>
#include <utility>

#include "base/text.h"
#include "base/text_list.h"

namespace korvelt {
namespace {

std::string pending;

}  // namespace

void QuMsgAppend(std::string_view text) { pending += text; }

bool messageHolds(std::string_view text) { return pending.find(text) != pending.npos; }

void addReason(std::string_view text) {
  if (!messageHolds(text)) pending += text;
}

void QuMsgColumns(const Strings& texts) {
  constexpr int lineWidth = 79;
  constexpr int margin = 5;
  constexpr int gap = 3;
  const int width = CsArrMaxLen(texts);
  const int columns = std::max(1, (lineWidth - margin - gap) / (width + gap));

  int column = 0;
  for (const std::string& text : texts) {
    pending.append(column == 0 ? margin : gap, ' ');
    pending += padded(text, width);
    if (++column < columns) continue;
    pending += '\n';
    column = 0;
  }
  if (column > 0) pending += '\n';
}

std::string framed(std::string_view text) {
  const std::string stars = " " + std::string(text.size() + 2, '*') + "\n";
  return stars + " *" + std::string(text) + "*\n" + stars;
}

void QuMsgDiscard() { pending.clear(); }

void QuMsgEmit(MessageKind kind, std::string_view text) {
  pending += text;
  if (pending.empty()) return;
  // Emptied first: who shows the message may itself have something to say.
  hooks().showMessage(kind, false, std::exchange(pending, {}));
}

}  // namespace korvelt

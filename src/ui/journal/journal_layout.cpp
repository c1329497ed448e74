#include "ui/journal/journal_layout.h"

#include <utility>

namespace korvelt {
namespace {
constexpr std::size_t lineWidth = 79;
}

void JournalLayout::beginCommand(bool insideGroup) {
  newLine();
  insideGroup_ = insideGroup;
  inserted_ = continues_ = false;
}

void JournalLayout::insertMark() {
  word("#");
  inserted_ = true;
}

void JournalLayout::word(std::string_view text) {
  if (column_ > 0 && column_ + 1 + text.size() > lineWidth) newLine();
  const std::size_t blanks =
      column_ > 0 ? 1 : (insideGroup_ ? 4 : 0) + (continues_ ? 4 : 0) + (inserted_ ? 2 : 0);
  text_.append(blanks, ' ').append(text);
  column_ += blanks + text.size();
  continues_ = true;
}

void JournalLayout::comment(std::string_view text) {
  newLine();
  text_.append(text).append("\n");
}

void JournalLayout::newLine() {
  if (column_ > 0) text_ += '\n';
  column_ = 0;
}

std::string JournalLayout::take() {
  newLine();
  return std::exchange(text_, {});
}

}  // namespace korvelt

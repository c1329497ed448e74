#include <vector>

#include "base/text.h"
#include "ui/journal/journal.h"

namespace korvelt {
namespace {

// One word of the command that is being entered.
struct Entry {
  TokenKind kind;
  std::string text;
  const Item* item;
};

std::vector<Entry> pending;

}  // namespace

void QuJnlAdd(TokenKind kind, std::string_view text, const Item* item) {
  pending.push_back({kind, std::string(text), item});
}

void QuJnlAddValue(std::string_view value, const Item* item) {
  QuJnlAdd(TokenKind::Quoted, CsQuoteBl(value), item);
}

void QuJnlAddGroup(const Item*) {}

void QuJnlDiscard(Discard) { pending.clear(); }
void QuJnlDiscardItems(int) {}
void QuJnlShowInput() {}

bool QuJnlPending() { return !pending.empty(); }

void QuJnlWrite(bool, bool discard) {
  if (discard) pending.clear();
}

}  // namespace korvelt

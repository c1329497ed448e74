#include <algorithm>
#include <vector>

#include "ui/dialogs/message_output.h"
#include "ui/journal/journal.h"
#include "ui/journal/journal_file.h"
#include "ui/journal/journal_layout.h"
#include "ui/tokens/quote_token.h"

namespace korvelt {
namespace {

// A typed word or value; without a text a mark: a new line, the words that follow replace those
// before them, the next operation of a group begins.
struct Entry {
  TokenKind kind;
  std::string text;
  const Item* item;
  bool written = false;  // stands in the file already, while the group around it is still open
};

// The command that is being entered, behind those that "#" has interrupted.
std::vector<Entry> pending;
using Place = std::vector<Entry>::iterator;

bool isMark(const Entry& entry) { return entry.text.empty(); }
bool isWritten(const Entry& entry) { return entry.written; }

bool isComment(const Entry& entry) {
  return entry.kind == TokenKind::Comment || entry.kind == TokenKind::Expression;
}

// The place behind the last entry of this kind from `begin` on; `begin` when there is none.
Place behindLast(TokenKind kind, Place begin) {
  Place place = pending.end();
  while (place != begin && (place - 1)->kind != kind) --place;
  return place;
}

// The first word of the current command, behind its "#".
Place commandBegin() { return behindLast(TokenKind::Insert, pending.begin()); }

// The current command with its "#", without what stands in front of its last LOOP before `end`.
Place passBegin(Place end) {
  while (end != pending.begin()) {
    --end;
    if (end->kind == TokenKind::Loop) return end + 1;
    if (end->kind == TokenKind::Insert) return end;
  }
  return end;
}

// A command that is half in the file would swallow the next one: ".." gives it up there too. That
// gives up the commands around it as well, so they will be written anew.
void eraseFrom(Place first) {
  const bool halfWritten = std::any_of(first, pending.end(), isWritten);
  pending.erase(first, pending.end());
  if (!halfWritten) return;
  writeJournalLines("..\n");
  for (Entry& entry : pending) entry.written = false;
}

void erasePass() {
  Place first = passBegin(pending.end());
  const bool nothingEntered = std::all_of(first, pending.end(), isComment);
  if (nothingEntered && first != pending.begin() && (first - 1)->kind == TokenKind::Loop)
    first = passBegin(first - 1);
  eraseFrom(first);
}

// Whether the description keeps the command out of the journal.
bool isSuppressed() {
  return std::any_of(commandBegin(), pending.end(),
                     [](const Entry& entry) { return entry.item && entry.item->noLog; });
}

// Comments are always written, and only once.
void writeEntries(bool commentsOnly) {
  const Place begin = commandBegin();
  JournalLayout lines;
  const bool goesOn = std::any_of(begin, pending.end(), isWritten);
  lines.beginCommand(goesOn);
  if (!commentsOnly && !goesOn && std::any_of(pending.begin(), begin, isWritten))
    lines.insertMark();

  const Place firstWord = behindLast(TokenKind::Replace, begin);
  for (Place entry = begin; entry != pending.end(); ++entry) {
    if (isComment(*entry)) lines.comment(entry->text);
    if (isComment(*entry) || commentsOnly || entry < firstWord || entry->written) continue;
    if (entry->kind == TokenKind::NewLine) lines.newLine();
    if (!isMark(*entry) && entry->kind != TokenKind::Loop) lines.word(entry->text);
  }
  writeJournalLines(lines.take());
  pending.erase(std::remove_if(begin, pending.end(), isComment), pending.end());
}

void markWritten(bool written) {
  for (Place entry = commandBegin(); entry != pending.end(); ++entry) entry->written = written;
}

}  // namespace

void QuJnlAdd(TokenKind kind, std::string_view text, const Item* item) {
  pending.push_back({kind, std::string(text), item});
}

void QuJnlAddValue(std::string_view value, const Item* item) {
  QuJnlAdd(TokenKind::Quoted, quoteToken(value), item);
}

void QuJnlAddOperation(const Item& item) { QuJnlAdd(TokenKind::Open, {}, &item); }

void addNewLine(const Item& item) {
  if (item.journalNewline) QuJnlAdd(TokenKind::NewLine, {}, &item);
}

void QuJnlAddPassing(const Item& item) {
  addNewLine(item);
  if (item.journalReplace.empty()) return;
  QuJnlAdd(TokenKind::Replace, {}, &item);
  for (const std::string& word : item.journalReplace) QuJnlAddValue(word, &item);
}

bool QuJnlPending() { return !pending.empty(); }

void QuJnlDiscard(Discard extent) {
  if (extent == Discard::Loop) return erasePass();
  const Place begin = commandBegin();
  eraseFrom(begin == pending.begin() ? begin : begin - 1);
}

void QuJnlDiscardOperation(const Item& item) {
  const auto mark = std::find_if(pending.rbegin(), pending.rend(), [&](const Entry& entry) {
    return entry.kind == TokenKind::Open && isMark(entry) && entry.item == &item;
  });
  if (mark != pending.rend()) eraseFrom(mark.base());
}

void QuJnlDiscardWords(const Item& item, int count) {
  Place first = pending.end();
  while (count > 0 && first != pending.begin()) {
    --first;
    if (first->item == &item && !isMark(*first)) --count;
  }
  eraseFrom(first);
}

void QuJnlDiscardBehind(std::span<Item* const> items) {
  Place first = pending.end();
  while (first != pending.begin()) {
    const Entry& entry = *(first - 1);
    if (entry.kind == TokenKind::Loop || entry.kind == TokenKind::Insert ||
        std::find(items.begin(), items.end(), entry.item) != items.end())
      break;
    --first;
  }
  eraseFrom(first);
}

void QuJnlWrite(bool suppress) {
  const bool loopEnds = !pending.empty() && pending.back().kind == TokenKind::EndLoop;
  if (loopEnds) pending.pop_back();
  writeEntries(suppress || loopEnds || isSuppressed());
  markWritten(false);  // none of it is half in the file any more
  if (loopEnds) eraseFrom(passBegin(pending.end()));
  erasePass();
}

void writeOpenGroup(bool suppress) {
  // A group without an operation is not worth a line yet.
  const auto last = std::find_if_not(pending.rbegin(), pending.rend(), isMark);
  if (last != pending.rend() && last->text == "(") return;

  suppress |= isSuppressed();
  writeEntries(suppress);
  if (!suppress) markWritten(true);
}

void QuJnlShowInput() {
  JournalLayout lines;
  for (const Entry& entry : pending) {
    if (entry.kind == TokenKind::Insert) {
      lines.beginCommand();
      lines.insertMark();
    } else if (entry.kind == TokenKind::NewLine) {
      lines.newLine();
    } else if (!isMark(entry) && !isComment(entry)) {
      lines.word(entry.text);
    }
  }
  QuMsgEmit(MessageKind::Information, lines.take());
}

}  // namespace korvelt

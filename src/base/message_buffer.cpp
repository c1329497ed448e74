#include "base/message_buffer.h"

#include <algorithm>

#include "base/end_process.h"
#include "base/files.h"
#include "base/number_fields.h"
#include "base/text.h"

namespace korvelt {
namespace {

// Takes at most `room` bytes off the text, and does not part a letter of several bytes (UTF-8).
std::string_view takePiece(std::string_view& text, std::size_t room) {
  std::size_t end = room;
  while (end > room - 3 && (text[end] & 0xC0) == 0x80) --end;
  const std::string_view piece = text.substr(0, end);
  text.remove_prefix(end);
  return piece;
}

}  // namespace

MessageBuffer& messageBuffer() {
  static MessageBuffer buffer;
  return buffer;
}

void MessageBuffer::addLine(std::string_view first, std::string_view text, std::string_view last) {
  if (count_ == std::ssize(store_)) store_.emplace_back();
  std::string& line = store_[count_++];
  line.assign(first).append(text).append(last);
}

void MessageBuffer::startLine(std::string_view text, std::size_t width) {
  if (count_ >= maximumLines) {
    reportMisuse("MSGPUT", "CLEARING BUFFER: TOO MANY LINES IN BUFFER:", count_);
    clear();
  }
  text = trimEnd(text);
  std::string_view front;
  while (front.size() + text.size() > lineLength) {
    const std::size_t blank = text.substr(0, width - front.size() + 1).rfind(' ');
    const std::size_t firstLetter = text.find_first_not_of(' ');
    if (blank != text.npos && blank > firstLetter) {
      addLine(front, text.substr(0, blank), "");
      text = text.substr(text.find_first_not_of(' ', blank));
      front = "";
    } else {
      addLine(front, takePiece(text, lineLength - 2 - front.size()), " &");
      front = "& ";
    }
  }
  addLine(front, text, "");
}

void MessageBuffer::append(int blanks, std::string_view text, std::size_t width) {
  if (empty()) startLine("", width);
  text = trimEnd(text);
  if (text.empty()) return;

  std::string& line = store_[count_ - 1];
  const std::size_t start = trimEnd(line).size() + std::max(blanks, 0);
  std::size_t fitting = text.size();
  if (start + text.size() > width) {
    // Break behind the last blank that still fits; without one the whole text moves on.
    const std::size_t blank =
        start < width ? text.substr(0, width - start).rfind(' ') : std::string_view::npos;
    fitting = blank == std::string_view::npos ? 0 : blank + 1;
  }
  if (fitting > 0) {
    line.resize(start, ' ');
    line.append(text.substr(0, fitting));
  }
  if (fitting < text.size()) startLine(text.substr(fitting), width);
}

std::string MessageBuffer::takeFirstLine() {
  std::string first(trimEnd(store_[0]));
  std::rotate(store_.begin(), store_.begin() + 1, store_.begin() + count_);
  --count_;
  if (scanLine > 0)
    --scanLine;
  else
    scanColumn = 0;
  return first;
}

void MessageBuffer::clear() {
  count_ = 0;
  scanLine = scanColumn = 0;
}

void reportMisuse(std::string_view routine, std::string_view problem, long long value) {
  const auto write = [](const std::string& record) { writeRecord(UTUNIT().output, record); };
  const std::string margin(6, ' ');
  write("***** ILLEGAL USE OF \"MESSAG\" MODULE *****");
  write(margin + "SUBROUTINE: " + std::string(routine));
  write(margin + std::string(problem) + ' ' + integerField(value, 8));
  if (messageBuffer().empty()) {
    write(margin + "MESSAGE BUFFER IS EMPTY.");
  } else {
    write(margin + "CONTENTS OF MESSAGE BUFFER:");
    for (const std::string& line : messageBuffer().lines()) write(margin + line);
  }
  write(" ");
}

void MSGILL(std::string_view routine, std::string_view problem, long long value) {
  reportMisuse(routine, problem, value);
  fatalEnd();
}

}  // namespace korvelt

// The message under construction, for the routines of messages.h.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace korvelt {

class MessageBuffer {
 public:
  static constexpr int maximumLines = 10'000;  // no message needs them: somebody forgot to issue
  static constexpr std::size_t lineLength = 80;

  // Starts a new line. One that is too long goes on in the next at the last blank before column
  // `width`; a word that is too long itself is parted, with " &" and "& " where that happens.
  void startLine(std::string_view text, std::size_t width);

  // Appends to the last line, which may grow up to column `width`.
  void append(int blanks, std::string_view text, std::size_t width);

  std::string takeFirstLine();
  void clear();

  std::span<std::string> lines() { return std::span(store_).first(count_); }
  bool empty() const { return count_ == 0; }

  // Where the search for the next "$" field starts.
  std::size_t scanLine = 0;
  std::size_t scanColumn = 0;

 private:
  void addLine(std::string_view first, std::string_view text, std::string_view last);

  std::vector<std::string> store_;  // its lines keep their memory from message to message
  int count_ = 0;
};

MessageBuffer& messageBuffer();

// Reports a wrong call of the message routines on the standard output. The second also ends the
// program.
void reportMisuse(std::string_view routine, std::string_view problem, long long value);
[[noreturn]] void MSGILL(std::string_view routine, std::string_view problem, long long value);

}  // namespace korvelt

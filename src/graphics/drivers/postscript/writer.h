// The text of a PostScript file: numbers as short as they can be, each with a blank after it, and
// lines that end where the commands ask for it. No line is empty.
#pragma once

#include <ostream>
#include <string>
#include <string_view>

namespace korvelt {

class PostScriptWriter {
 public:
  explicit PostScriptWriter(std::ostream& file) : file_(file) {}

  PostScriptWriter& text(std::string_view text);  // without line ends
  PostScriptWriter& number(long long value);
  PostScriptWriter& number(double value, int decimals);
  PostScriptWriter& tenths(long long value);
  PostScriptWriter& newLine();

  // Ends the line when it holds more than this many characters.
  PostScriptWriter& newLineAfter(int characters);
  int column() const { return static_cast<int>(buffer_.size() - lineStart_); }

  // Lines as they are.
  void lines(std::string_view text);

  // Writes everything out, at the start of a line. False once a write has failed.
  bool flush();

 private:
  std::ostream& file_;
  std::string buffer_;
  std::size_t lineStart_ = 0;
};

}  // namespace korvelt

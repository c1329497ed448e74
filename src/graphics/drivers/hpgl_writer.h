// The text of plotter files: instructions of two letters, numbers and labels.
#pragma once

#include <iosfwd>
#include <string>
#include <string_view>

namespace korvelt {

class HpglWriter {
 public:
  explicit HpglWriter(std::ostream& file) : file_(file) {}

  HpglWriter& text(std::string_view text);
  HpglWriter& number(long long value);
  HpglWriter& real(double value);  // at most three decimals: 2.0 .25 -1.5

  // The printable characters of a text.
  HpglWriter& label(std::string_view text);

  // Writes everything out; not 0 once a write has failed.
  bool flush();

 private:
  std::ostream& file_;
  std::string buffer_;
};

inline constexpr std::string_view labelEnd = "\x07", escape = "\x1B";

}  // namespace korvelt

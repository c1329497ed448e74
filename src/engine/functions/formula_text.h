#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace korvelt {

// Leaves the compiler of formulas when the message about a fault has been issued.
struct FormulaRefused {};

// The text of a formula, and the place up to which it has been read. The routines that read go on
// behind what they return; blanks inside numbers and names don't count.
class FormulaText {
 protected:
  explicit FormulaText(std::string_view text) : text_(text) {}

  // False at the end.
  bool skipBlanks();

  double readNumber();

  struct Name {
    std::string text;  // in capitals
    std::size_t from = 0, end = 0;
    std::size_t lastWord = 0;  // where the last of several words begins in `text`
    std::size_t width() const { return end - from; }
  };
  Name readName();

  // The value of an option: a text in quotes, or everything but blanks up to the next "," or ")".
  std::string readValue();

  // Shows a message with the characters around a place, which is marked.
  [[noreturn]] void refuse(std::string_view text, std::size_t from, std::size_t width) const;
  [[noreturn]] void refuse(std::string_view text) const { refuse(text, at_, 1); }
  [[noreturn]] void refusePlainly(std::string_view text) const;

  std::string_view text_;
  std::size_t at_ = 0;
};

}  // namespace korvelt

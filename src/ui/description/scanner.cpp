#include "ui/description/scanner.h"

#include <charconv>
#include <utility>

#include "base/text.h"

namespace korvelt {
namespace {
constexpr std::string_view marks = "{}(),=:+-*[]<>";
}  // namespace

void DescriptionScanner::skipBlanks() {
  for (;;) {
    const char c = source_.peek();
    if (c == '%')
      while (source_.peek() != '\n' && source_.next() != '\0') {
      }
    else if (c == ' ' || c == '\t' || c == '\r' || c == '\n')
      source_.next();
    else if (c != '\0' || !source_.atFileEnd() || !source_.closeFile())
      return;
  }
}

Sign DescriptionScanner::next() {
  skipBlanks();
  const char c = source_.peek();
  if (source_.atFileEnd()) return {};
  if (c == '"') return readText();
  if (isLetter(c)) return readName();
  if (isDigit(c) || (c == '.' && isDigit(source_.peek(1)))) return readNumber();
  if (c == '#')
    for (std::string_view directive : {"#include", "#INCLUDE"})
      if (source_.skip(directive)) return {.kind = SignKind::Include};
  if (marks.find(c) == std::string_view::npos || c == '\0') throw DescriptionError{"syntax error"};
  return {.kind = SignKind::Mark, .mark = source_.next()};
}

Sign DescriptionScanner::readText() {
  const int line = source_.line();
  source_.next();
  std::string text;
  for (;;) {
    const char c = source_.peek();
    if (c == '\n' || source_.atFileEnd())
      throw DescriptionError{"The text is not closed on its line: \"" + text};
    if (c == '\0' || static_cast<unsigned char>(c) > 127)
      throw DescriptionError{"The text holds a character that is not supported: \"" + text};
    source_.next();
    if (c == '"') {
      if (source_.peek() != '"') break;
      source_.next();
    }
    text += c;
  }
  if (text.empty())
    throw DescriptionError{"SCAN:Character constant cannot be empty.Line " + std::to_string(line)};
  return {.kind = SignKind::Text, .text = std::move(text)};
}

Sign DescriptionScanner::readName() {
  std::string name;
  while (isLetter(source_.peek()) || isDigit(source_.peek())) name += source_.next();
  if (const DescriptionWord* keyword = QuDescKeyword(name))
    return {.kind = SignKind::Keyword, .keyword = keyword};
  caseNote_.clear();
  if (const DescriptionWord* keyword = keywordInOtherCase(name))
    caseNote_ = "NOTE: " + name + " looks like " + std::string(keyword->text) +
                ", but uses different case.\n";
  return {.kind = SignKind::Name, .text = std::move(name)};
}

Sign DescriptionScanner::readNumber() {
  std::string digits;
  bool whole = true;
  const auto takeDigits = [&] {
    while (isDigit(source_.peek())) digits += source_.next();
  };
  takeDigits();
  if (source_.peek() == '.') {
    whole = false;
    digits += source_.next();
    takeDigits();
  }
  if (source_.peek() == 'E' || source_.peek() == 'e') {
    const char sign = source_.peek(1);
    const bool hasSign = sign == '+' || sign == '-';
    if (isDigit(source_.peek(hasSign ? 2 : 1))) {
      whole = false;
      digits += source_.next();
      if (hasSign) digits += source_.next();
      takeDigits();
    }
  }
  Sign number{.kind = whole ? SignKind::Integer : SignKind::Real};
  const char* end = digits.data() + digits.size();
  bool read = std::from_chars(digits.data(), end, number.real).ec == std::errc();
  if (whole) read = read && std::from_chars(digits.data(), end, number.integer).ec == std::errc();
  if (!read) throw DescriptionError{"The number is too large or too small: " + digits};
  return number;
}

}  // namespace korvelt

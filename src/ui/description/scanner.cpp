#include "ui/description/scanner.h"

#include <charconv>

namespace korvelt {
namespace {

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

Sign signOf(SignKind kind) {
  Sign sign;
  sign.kind = kind;
  return sign;
}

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
      if (source_.skip(directive)) return signOf(SignKind::Include);
  if (marks.find(c) == std::string_view::npos || c == '\0') throw DescriptionError{"syntax error"};
  Sign mark = signOf(SignKind::Mark);
  mark.mark = source_.next();
  return mark;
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
  Sign sign = signOf(SignKind::Text);
  sign.text = std::move(text);
  return sign;
}

Sign DescriptionScanner::readName() {
  std::string name;
  while (isLetter(source_.peek()) || isDigit(source_.peek())) name += source_.next();
  Sign sign = signOf(SignKind::Name);
  sign.keyword = QuDescKeyword(name);
  sign.text = std::move(name);
  if (sign.keyword) {
    sign.kind = SignKind::Keyword;
    return sign;
  }
  caseNote_.clear();
  if (const DescriptionWord* keyword = keywordInOtherCase(sign.text))
    caseNote_ = "NOTE: " + sign.text + " looks like " + std::string(keyword->text) +
                ", but uses different case.\n";
  return sign;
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
  Sign number = signOf(whole ? SignKind::Integer : SignKind::Real);
  const char* end = digits.data() + digits.size();
  bool read = std::from_chars(digits.data(), end, number.real).ec == std::errc();
  if (whole) read = read && std::from_chars(digits.data(), end, number.integer).ec == std::errc();
  if (!read) throw DescriptionError{"The number is too large or too small: " + digits};
  return number;
}

}  // namespace korvelt

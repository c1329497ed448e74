#include "engine/functions/formula_text.h"

#include <algorithm>

#include "base/messages.h"
#include "base/numbers.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::size_t longestNumber = 16, longestValue = 80;

bool hasDigit(std::string_view part) { return std::ranges::any_of(part, isDigit); }

}  // namespace

bool FormulaText::skipBlanks() {
  while (at_ < text_.size() && text_[at_] == ' ') ++at_;
  return at_ < text_.size();
}

// Takes characters for as long as they can still be a number.
double FormulaText::readNumber() {
  const std::size_t from = at_;
  std::string number;
  std::size_t end = at_, exponent = std::string::npos;
  for (bool point = false; skipBlanks(); end = ++at_) {
    const char c = upperCase(text_[at_]);
    const bool inExponent = exponent != std::string::npos;
    if (c == '.' && !point && !inExponent)
      point = true;
    else if ((c == 'E' || c == 'D') && !inExponent)
      exponent = number.size();
    else if (!isDigit(c) &&
             !((c == '+' || c == '-') && inExponent && exponent + 1 == number.size()))
      break;
    number += c;
  }
  at_ = end;
  if (number.size() > longestNumber)
    refuse("Too long number: Maximum 16 characters.", from, end - from);
  const std::string_view all = number;
  double value = 0;
  if (!hasDigit(all.substr(0, exponent)) ||
      (exponent != std::string::npos && !hasDigit(all.substr(exponent))) || !CSTDBL(number, value))
    refuse("Syntax error: Illegal number", from, end - from);
  return value;
}

FormulaText::Name FormulaText::readName() {
  Name name;
  name.from = name.end = at_;
  for (; skipBlanks(); name.end = ++at_) {
    const char c = upperCase(text_[at_]);
    if (!isLetter(c) && !isDigit(c) && c != '_') break;
    if (at_ > name.end) name.lastWord = name.text.size();
    name.text += c;
  }
  at_ = name.end;
  return name;
}

std::string FormulaText::readValue() {
  const std::size_t from = at_;
  std::string value;
  constexpr std::string_view endless = "Syntax error: A function option value cannot end a formula";
  if (!skipBlanks()) refuse(endless, from, 1);
  if (text_[at_] == '\'') {
    if (!CsUnquote(text_, '\'', at_, value)) refuse(endless, from, text_.size() - from);
  } else {
    const std::size_t end = text_.find_first_of(",)", at_);
    if (end == std::string_view::npos) refuse(endless, from, text_.size() - from);
    value = text_.substr(at_, end - at_);
    std::erase(value, ' ');
    if (value.empty()) refuse("Syntax error: A function option must have a value");
    at_ = end;
  }
  if (value.size() > longestValue) {
    refuse("Error: Too long function option text. Maximum length is 80 characters.", from,
           at_ - from);
  }
  return value;
}

void FormulaText::refuse(std::string_view text, std::size_t from, std::size_t width) const {
  const std::size_t first = from - std::min<std::size_t>(from, 10);
  line(text);
  line(text_.substr(first, std::min<std::size_t>(from + width + 10 - first, 80)));
  line(std::string(from - first, ' ') + std::string(std::min<std::size_t>(width, 60), '^'));
  MSGUSE(Level::Usual);
  throw FormulaRefused();
}

void FormulaText::refusePlainly(std::string_view text) const {
  say(Level::Usual, text);
  throw FormulaRefused();
}

}  // namespace korvelt

#include "base/text.h"

#include <algorithm>

#include "base/numbers.h"

namespace korvelt {
namespace {

std::string converted(std::string_view text, char (*letter)(char)) {
  std::string result(text);
  std::ranges::transform(result, result.begin(), letter);
  return result;
}

std::string initialCapitals(std::string_view text) {
  std::string result(text);
  if (std::ranges::any_of(text, [](char c) { return c >= 'a' && c <= 'z'; })) return result;
  for (std::size_t i = 1; i < text.size(); ++i)
    if (text[i - 1] != ' ') result[i] = lowerCase(text[i]);
  return result;
}

// Replaces a character between the first and the last character that is used.
std::string replacedInside(std::string_view text, char from, char to) {
  std::string result(text);
  const std::size_t first = text.find_first_not_of(' ');
  if (first + 1 < text.size())
    std::replace(result.begin() + static_cast<std::ptrdiff_t>(first) + 1, result.end() - 1, from,
                 to);
  return result;
}

std::string placed(std::string_view text, int width, int free) {
  if (free <= 0) return std::string(text.substr(0, std::max(width, 0)));
  return std::string(free, ' ').append(text);
}

}  // namespace

std::string padded(std::string_view text, int width) {
  std::string result(text);
  result.resize(std::max(width, 0), ' ');
  return result;
}

void placeText(std::string& line, int column, std::string_view text) {
  if (column < 1) {
    text.remove_prefix(std::min<std::size_t>(1 - column, text.size()));
    column = 1;
  }
  const std::size_t first = column - 1;
  if (line.size() < first + text.size()) line.resize(first + text.size(), ' ');
  line.replace(first, text.size(), text);
}

std::string_view CsTrim(std::string_view text) {
  const std::size_t first = text.find_first_not_of(whiteSpace);
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(whiteSpace) + 1 - first);
}

std::string CsUpper(std::string_view text) { return converted(text, upperCase); }
std::string CsLower(std::string_view text) { return converted(text, lowerCase); }

std::string CSEDIT(std::string_view text, Edit mode, int width) {
  text = trimEnd(text);
  const std::string_view used = text.substr(std::min(text.find_first_not_of(' '), text.size()));
  const int free = width - static_cast<int>(used.size());
  switch (mode) {
    case Edit::Left:
      return std::string(used);
    case Edit::Centre:
      return placed(used, width, free / 2);
    case Edit::CentreSpareLeft:
      return placed(used, width, (free + 1) / 2);
    case Edit::Right:
      return placed(used, width, free);
    case Edit::Initial:
      return initialCapitals(text);
    case Edit::BlanksToHyphens:
      return replacedInside(text, ' ', '-');
    case Edit::HyphensToBlanks:
      return replacedInside(text, '-', ' ');
    case Edit::TabsToBlanks:
      return converted(text, [](char c) { return c == '\t' ? ' ' : c; });
  }
  return std::string(text);
}

void CSADDT(std::string& text, int blanks, std::string_view added) {
  text.resize(trimEnd(text).size());
  text.append(std::max(blanks, 0), ' ').append(added);
}

void CSADDI(std::string& text, int blanks, int value) {
  CSADDT(text, blanks, std::to_string(value));
}
void CSADDR(std::string& text, int blanks, float value) { CSADDT(text, blanks, CSREAT(value)); }
void CSADDD(std::string& text, int blanks, double value) { CSADDT(text, blanks, CSDBLT(value)); }

bool CSTOKN(std::string_view text, int number, std::string_view delimiter, std::string& piece) {
  if (number < 1 || delimiter.empty()) return false;
  while (!text.empty()) {
    const std::size_t end = text.find(delimiter);
    if (end != 0 && --number == 0) {
      piece = text.substr(0, end);
      return true;
    }
    if (end == std::string_view::npos) break;
    text.remove_prefix(end + delimiter.size());
  }
  return false;
}

std::string CsQuote(std::string_view text, char quote) {
  if (text.empty()) text = " ";
  std::size_t end = 0;
  if (std::string content; CsUnquote(text, quote, end, content) && end == text.size())
    return std::string(text);
  std::string result(1, quote);
  for (const char c : text) result.append(c == quote ? 2 : 1, c);
  return result += quote;
}

std::string CsQuoteBl(std::string_view text, char quote) {
  const bool readsBack =
      !text.empty() && text.front() != quote && text.find(' ') == std::string_view::npos;
  return readsBack ? std::string(text) : CsQuote(text, quote);
}

bool CsUnquote(std::string_view line, char quote, std::size_t& position, std::string& text) {
  if (position >= line.size() || line[position] != quote) return false;
  std::string content;
  for (std::size_t i = position + 1; i < line.size(); ++i) {
    if (line[i] == quote) {
      if (i + 1 == line.size() || line[i + 1] != quote) {
        position = i + 1;
        text = content.empty() ? " " : std::move(content);
        return true;
      }
      ++i;  // a doubled quote stands for one
    }
    content += line[i];
  }
  return false;
}

bool CsIsBlank(std::string_view text) { return CsTrim(text).empty(); }

std::string_view firstNonAscii(std::string_view text) {
  const auto isAscii = [](char c) { return static_cast<unsigned char>(c) < 0x80; };
  const auto continues = [](char c) { return (static_cast<unsigned char>(c) & 0xC0) == 0x80; };
  const auto start = std::ranges::find_if_not(text, isAscii);
  if (start == text.end()) return {};
  return {start, std::find_if_not(start + 1, text.end(), continues)};
}

bool CsEqualNc(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, {}, upperCase, upperCase);
}

std::size_t CsFindNc(std::string_view pattern, std::string_view text) {
  const auto found = std::ranges::search(text, pattern, {}, upperCase, upperCase);
  if (found.empty() && !pattern.empty()) return std::string_view::npos;
  return found.begin() - text.begin();
}

int CsCompNat(std::string_view a, std::string_view b) {
  std::string nameA = CsUpper(a), nameB = CsUpper(b);
  const std::size_t numberA = a.find_last_not_of("0123456789") + 1;
  const std::size_t numberB = b.find_last_not_of("0123456789") + 1;
  if (numberA < a.size() && numberB < b.size()) {
    // Blanks in front of the number of the shorter name, so that both numbers end together.
    const std::size_t length = std::max(a.size(), b.size());
    nameA.insert(numberA, length - a.size(), ' ');
    nameB.insert(numberB, length - b.size(), ' ');
  }
  const int order = nameA.compare(nameB);
  return order < 0 ? -1 : order > 0;
}

}  // namespace korvelt

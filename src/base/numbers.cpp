#include "base/numbers.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>

#include "base/number_fields.h"
#include "base/text.h"

namespace korvelt {
namespace {

constexpr std::string_view digitCharacters = "0123456789";

// 2.50000 becomes 2.5, 1.000E-03 becomes 1.0E-03, 3.0E+00 becomes 3.0, 1.0-120 becomes 1.0E-120.
std::string tidy(std::string_view number) {
  const std::size_t point = number.find('.');
  const std::size_t end =
      std::min(number.find_first_not_of(digitCharacters, point + 1), number.size());
  std::string result(number.substr(0, end));
  while (result.size() > point + 2 && result.back() == '0') result.pop_back();

  const std::string_view exponent = number.substr(end);
  if (exponent.find_first_of("123456789") == std::string_view::npos) return result;
  if (exponent[0] != 'E') result += 'E';
  return result.append(exponent);
}

std::string pretty(double value, int digits, int width) {
  if (!std::isfinite(value)) return std::string(CsTrim(generalField(value, width, digits)));
  for (digits = std::min(digits, 35); digits >= 0; --digits) {
    const int roomForAll = digits + 12;  // sign, point and exponent, or four blanks
    std::string number = tidy(CsTrim(generalField(value, roomForAll, digits)));
    if (static_cast<int>(number.size()) <= width) return number;
  }
  return std::string(std::max(width, 0), '*');
}

// Reads the whole text as a number; its exponent may be marked by E or D.
bool readNumber(std::string_view text, double& value) {
  if (text.starts_with('+')) {
    text.remove_prefix(1);
    if (text.starts_with('-')) return false;
  }
  if (text.find_first_not_of("0123456789.+-eEdD") != std::string_view::npos) return false;
  std::string number(text);
  for (char& c : number)
    if (c == 'd' || c == 'D') c = 'e';
  const char* end = number.data() + number.size();
  double result = 0;
  const auto read = std::from_chars(number.data(), end, result);
  if (read.ec == std::errc::result_out_of_range) {
    // Too small counts as zero, too large is refused.
    long double wide = 0;
    if (std::from_chars(number.data(), end, wide).ec != std::errc() || std::fabs(wide) > 1)
      return false;
    result = static_cast<double>(wide);
  } else if (read.ec != std::errc()) {
    return false;
  }
  if (read.ptr != end) return false;
  value = result;
  return true;
}

constexpr int defaultDoubleDigits = 14, defaultRealDigits = 6, mostDigits = 40;
int doubleDigits = defaultDoubleDigits;
int realDigits = defaultRealDigits;

std::string dialogForm(double value, int digits) {
  if (value == 0) value = 0;  // without a sign
  std::array<char, mostDigits + 16> text;
  const auto end = std::to_chars(text.data(), text.data() + text.size(), value,
                                 std::chars_format::general, digits);
  std::string number(text.data(), end.ptr);
  if (!std::isfinite(value)) return number;
  const std::size_t exponent = std::min(number.find('e'), number.size());
  if (number.find('.') == std::string::npos) number.insert(exponent, ".0");
  return number;
}

template <class Number>
std::string exactForm(Number value, int digits, bool (*read)(std::string_view, Number&)) {
  for (;; ++digits) {
    const std::string text = dialogForm(value, digits);
    Number again;
    if (digits >= std::numeric_limits<Number>::max_digits10 ||
        (read(text, again) && again == value))
      return text;
  }
}

}  // namespace

std::string CSDBLT(double value, int digits, int width) {
  return pretty(value, digits > 0 ? digits : 11, width);
}

std::string CSREAT(float value, int digits, int width) {
  return pretty(value, digits > 0 ? digits : 6, width);
}

bool CSTDBL(std::string_view text, double& value) {
  std::string number;
  for (const char c : trimEnd(text)) {
    if (c == ' ') continue;
    const bool afterDigits = !number.empty() && (isDigit(number.back()) || number.back() == '.');
    if ((c == '+' || c == '-') && afterDigits) number += 'e';  // 1.5-120
    number += c;
  }
  if (number.empty()) {
    value = 0;
    return true;
  }
  return readNumber(number, value);
}

bool CSTINT(std::string_view text, int& value) {
  double number = 0;
  if (!CSTDBL(text, number) || std::fabs(number) > std::numeric_limits<int>::max() ||
      number != std::trunc(number))
    return false;
  value = static_cast<int>(number);
  return true;
}

bool CsToDbl(std::string_view text, double& value) {
  if (text.empty() || std::string_view("0123456789.+-").find(text[0]) == std::string_view::npos)
    return false;
  return readNumber(CsTrim(text), value);
}

bool CsToReal(std::string_view text, float& value) {
  double number = 0;
  if (!CsToDbl(text, number) || std::fabs(number) >= std::numeric_limits<float>::max())
    return false;
  value = static_cast<float>(number);
  return true;
}

bool CsToInt(std::string_view text, int& value) {
  double number = 0;
  if (!CsToDbl(text, number) || std::fabs(number) >= std::numeric_limits<int>::max() ||
      number != std::trunc(number))
    return false;
  value = static_cast<int>(number);
  return true;
}

double GRR2DP(float x) {
  std::array<char, 32> text;
  const char* end =
      std::to_chars(text.begin(), text.end(), x, std::chars_format::scientific, 6).ptr;
  double result = x;
  std::from_chars(text.begin(), end, result);
  return result;
}

std::string CsFromDble(double value) { return dialogForm(value, doubleDigits); }
std::string CsFromReal(float value) { return dialogForm(value, realDigits); }

std::string exactText(double value) { return exactForm(value, doubleDigits, CsToDbl); }
std::string exactText(float value) { return exactForm(value, realDigits, CsToReal); }

void CsFmtDble(int digits) {
  doubleDigits = digits > 0 ? std::min(digits, mostDigits) : defaultDoubleDigits;
}
void CsFmtReal(int digits) {
  realDigits = digits > 0 ? std::min(digits, mostDigits) : defaultRealDigits;
}

}  // namespace korvelt

#include "base/number_fields.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <string_view>

#include "base/text.h"

namespace korvelt {
namespace {

std::string stars(int width) { return std::string(std::max(width, 0), '*'); }
bool isStars(std::string_view field) { return field.starts_with('*'); }

// Right-adjusts a number; a leading zero before the point is left out where it has no room.
std::string field(std::string number, int width) {
  const std::size_t room = std::max(width, 0);
  if (number.size() == room + 1 && number.size() > 2) {
    const std::size_t first = number[0] == '-' ? 1 : 0;
    if (number[first] == '0' && number[first + 1] == '.' && isDigit(number[first + 2]))
      number.erase(first, 1);
  }
  if (number.size() > room) return stars(width);
  return number.insert(0, room - number.size(), ' ');
}

std::string notFinite(double value, int width) {
  if (std::isnan(value)) return field("NaN", width);
  const std::string sign = value < 0 ? "-" : "";
  return field(sign + (width >= 8 + (value < 0) ? "Infinity" : "Inf"), width);
}

// Room for every double in fixed point with a hundred decimals.
using Digits = std::array<char, 512>;

// The magnitude as "d.dddE..." rounded to so many decimals: its digits without the point, and the
// power of ten of the first.
struct Decimal {
  std::string digits;
  int exponent = 0;
};

Decimal rounded(double magnitude, int decimals) {
  Digits text;
  const auto end = std::to_chars(text.data(), text.data() + text.size(), magnitude,
                                 std::chars_format::scientific, decimals);
  const std::string_view number(text.data(), end.ptr - text.data());
  const std::size_t e = number.find('e');
  Decimal result;
  result.digits = number[0];
  if (decimals > 0) result.digits += number.substr(2, e - 2);
  const char* exponent = number.data() + e + (number[e + 1] == '+' ? 2 : 1);
  std::from_chars(exponent, end.ptr, result.exponent);
  return result;
}

constexpr int mostDecimals = 100;

}  // namespace

std::string integerField(long long value, int width) { return field(std::to_string(value), width); }

std::string zeroFilledField(long long value, int width) {
  std::string number = std::to_string(value);
  if (static_cast<int>(number.size()) > width) return stars(width);
  const std::size_t sign = value < 0 ? 1 : 0;
  return number.insert(sign, width - number.size(), '0');
}

void UTINTF(std::string& text, int first, int last, int value) {
  if (first >= 1 && last >= first) placeText(text, first, integerField(value, last - first + 1));
}

std::string fixedField(double value, int width, int decimals) {
  if (!std::isfinite(value)) return notFinite(value, width);
  if (decimals < 0 || decimals >= width || decimals > mostDecimals) return stars(width);
  for (int left = decimals; left >= 0; --left) {
    Digits text;
    const auto end = std::to_chars(text.data(), text.data() + text.size(), std::fabs(value),
                                   std::chars_format::fixed, left);
    std::string number(text.data(), end.ptr);
    if (left == 0) number += '.';
    // What rounds to zero has no sign.
    if (value < 0 && number.find_first_not_of("0.") != std::string::npos) number.insert(0, 1, '-');
    number = field(std::move(number), width);
    if (!isStars(number)) return number;
  }
  return shortenedExponent(value, width, width);
}

std::string shortenedExponent(double value, int width, int decimals, int leadingDigits) {
  std::string text;
  for (int left = decimals; left >= 0; --left)
    for (const int exponentDigits : {2, 3}) {
      text = exponentField(value, width, left, {leadingDigits, 'E', exponentDigits});
      if (!isStars(text)) return text;
    }
  return text;
}

std::string exponentField(double value, int width, int decimals, ExponentForm form) {
  if (!std::isfinite(value)) return notFinite(value, width);
  const int leading = form.leadingDigits;
  const int digits = leading == 0 ? decimals : decimals + 1;
  if (digits < 1 || leading < 0 || leading > digits || digits > mostDecimals) return stars(width);

  Decimal number = rounded(std::fabs(value), digits - 1);
  const int exponent = value == 0 ? 0 : number.exponent - (leading - 1);
  number.digits.insert(leading, 1, '.');
  if (leading == 0) number.digits.insert(0, 1, '0');

  std::string power = std::to_string(std::abs(exponent));
  const std::size_t powerDigits =
      form.exponentDigits > 0 ? form.exponentDigits : std::max<std::size_t>(power.size(), 2);
  if (power.size() > powerDigits) return stars(width);
  power.insert(0, powerDigits - power.size(), '0');

  std::string text = value < 0 ? "-" : "";
  text += number.digits;
  if (form.exponentDigits > 0 || powerDigits == 2) text += form.letter;
  text += exponent < 0 ? '-' : '+';
  return field(text += power, width);
}

std::string generalField(double value, int width, int digits, ExponentForm form) {
  if (!std::isfinite(value)) return notFinite(value, width);
  if (digits > 0 && digits <= mostDecimals) {
    Decimal number = rounded(std::fabs(value), digits - 1);
    const int beforePoint = value == 0 ? 1 : number.exponent + 1;
    if (beforePoint >= 0 && beforePoint <= digits) {
      number.digits.insert(beforePoint, 1, '.');
      if (beforePoint == 0) number.digits.insert(0, 1, '0');
      if (value < 0) number.digits.insert(0, 1, '-');
      constexpr int blanks = 4;
      if (width <= blanks) return stars(width);
      std::string text = field(std::move(number.digits), width - blanks);
      return isStars(text) ? stars(width) : text.append(blanks, ' ');
    }
  }
  return exponentField(value, width, digits, form);
}

}  // namespace korvelt

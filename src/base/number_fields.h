// Numbers in fields of a fixed width, right-adjusted, as listings and message templates show
// them. A number that does not fit gives a field of stars.
#pragma once

#include <string>

namespace korvelt {

std::string integerField(long long value, int width);
std::string zeroFilledField(long long value, int width);  // -00042

// Writes the integer's field into the columns `first` to `last` of a text, counted from 1.
void UTINTF(std::string& text, int first, int last, int value);

// Fixed point: 12.350. The point stays without decimals: 457. A number that is too long has fewer
// decimals, and the exponent form where it doesn't fit without them, either.
std::string fixedField(double value, int width, int decimals);

struct ExponentForm {
  int leadingDigits = 1;  // before the point: 1.235E+04; with 0: 0.123E+05
  char letter = 'E';
  int exponentDigits = 0;  // 0: two, and beyond 99 a sign and three: 1.235-120
};
std::string exponentField(double value, int width, int decimals, ExponentForm form = {});

// The exponent form with at most so many decimals, and fewer where they have no room: 1.23E-120.
std::string shortenedExponent(double value, int width, int decimals, int leadingDigits = 1);

// Fixed point with `digits` significant digits and four blanks after it, or the exponent form
// where the value is below 0.1 or has more than `digits` digits before the point.
std::string generalField(double value, int width, int digits, ExponentForm form = {});

}  // namespace korvelt

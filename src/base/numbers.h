// Numbers as texts, and texts as numbers. Fields of a fixed width: number_fields.h.
#pragma once

#include <concepts>
#include <string>
#include <string_view>

namespace korvelt {

// The program's usual ("Pretty") form of a real number: 2.5, 100.0, 1.0E-03. `digits`: at most so
// many significant digits (0: 11 for double, 6 for float). Fewer digits are shown where `width`
// characters ask for it; a number that has no room at all gives stars.
std::string CSDBLT(double value, int digits = 0, int width = 30);
std::string CSREAT(float value, int digits = 0, int width = 24);

// A text as it is, any number in its usual form: what lines of messages are made of.
constexpr std::string_view asText(std::string_view text) { return text; }
inline std::string asText(double value) { return CSDBLT(value); }
inline std::string asText(float value) { return CSREAT(value); }
template <std::integral Integer>
std::string asText(Integer value) {
  return std::to_string(value);
}

// Reads a number from a file's or a program's text: E or D may mark the exponent, blanks inside
// don't count, a blank text is 0. False when it is no number of this type.
[[nodiscard]] bool CSTDBL(std::string_view text, double& value);
[[nodiscard]] bool CSTINT(std::string_view text, int& value);

// Reads what a person typed, strictly: only a number and blanks after it. False when it isn't
// one, isn't whole or is too large.
[[nodiscard]] bool CsToDbl(std::string_view text, double& value);
[[nodiscard]] bool CsToReal(std::string_view text, float& value);
[[nodiscard]] bool CsToInt(std::string_view text, int& value);

// The double nearest to the seven significant decimal digits of x: 0.1F becomes 0.1. The one way
// from `float` to `double`.
double GRR2DP(float x);

// A value as dialogs show it: 2.5, 100.0, 1.5e+10, with the digits that were set.
std::string CsFromDble(double value);
std::string CsFromReal(float value);

// The same with so many digits that the text reads back as this very value.
std::string exactText(double value);
std::string exactText(float value);

// Set the significant digits of CsFromDble and CsFromReal; 0: the defaults, 14 and 6.
void CsFmtDble(int digits);
void CsFmtReal(int digits);

}  // namespace korvelt

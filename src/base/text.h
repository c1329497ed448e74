// Texts: blanks, case, comparisons, quotes. A text is a std::string without trailing blanks; only
// at a file, a listing or the screen is it cut or padded to a width.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// ---- Borders: fixed fields of files, listings and the screen

// A field's text: without trailing blanks and NULs. A view of `field`.
constexpr std::string_view trimEnd(std::string_view field) {
  return field.substr(0, field.find_last_not_of(std::string_view(" \0", 2)) + 1);
}

// The text cut or padded with blanks to exactly `width` characters.
std::string padded(std::string_view text, int width);

// Writes the text into a line from this column, counted from 1; the line grows as needed. What
// lies before column 1 is left out.
void placeText(std::string& line, int column, std::string_view text);

// ---- Editing

// Letters A to Z only: everything else, also a part of a UTF-8 letter, stays.
constexpr char upperCase(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }
constexpr char lowerCase(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
inline constexpr std::string_view whiteSpace = " \t\n\v\f\r";
constexpr bool isLetter(char c) { return upperCase(c) >= 'A' && upperCase(c) <= 'Z'; }
constexpr bool isDigit(char c) { return c >= '0' && c <= '9'; }

// A view of `text` without white space at both ends.
std::string_view CsTrim(std::string_view text);

std::string CsUpper(std::string_view text);
std::string CsLower(std::string_view text);

enum class Edit {
  Left,             // without leading blanks
  Centre,           // in the middle of the width; a spare blank goes to the right
  CentreSpareLeft,  // the same, a spare blank goes to the left
  Right,            // ends at the width
  Initial,          // HELLO WORLD becomes Hello World; a text with small letters stays
  BlanksToHyphens,  // between the first and the last used character
  HyphensToBlanks,  // the same
  TabsToBlanks,
};

// The text edited. Centre and Right place it in a line of `width` characters; one that is too
// long is cut.
std::string CSEDIT(std::string_view text, Edit mode, int width = 0);

// Append to a text after `blanks` blanks: a text, an integer, a real number in the usual form.
void CSADDT(std::string& text, int blanks, std::string_view added);
void CSADDI(std::string& text, int blanks, int value);
void CSADDR(std::string& text, int blanks, float value);
void CSADDD(std::string& text, int blanks, double value);

// The piece with this number (from 1) between delimiters; several delimiters in a row count as
// one. False when there are fewer pieces.
[[nodiscard]] bool CSTOKN(std::string_view text, int number, std::string_view delimiter,
                          std::string& piece);

// ---- Quotes

// The text between quotes, inner quotes doubled; an empty text gives a blank between quotes. A
// text that already is a quoted one stays.
std::string CsQuote(std::string_view text, char quote = '\'');

// Quoted only where it would not read back as one word: empty, with a blank, or with a quote in
// front.
std::string CsQuoteBl(std::string_view text, char quote = '\'');

// Reads the quoted text that begins at `position` and moves `position` behind it. False when no
// quoted text begins there or its closing quote is missing.
[[nodiscard]] bool CsUnquote(std::string_view line, char quote, std::size_t& position,
                             std::string& text);

// ---- Comparisons

enum class Case { Exact, Ignore };

// Empty, or white space only.
bool CsIsBlank(std::string_view text);

// The first character that is not ASCII, empty when there is none. A model cannot store such texts:
// one that a person types is refused where it is entered, with a message that shows the character.
std::string_view firstNonAscii(std::string_view text);

// Equal without regard to case: how keywords and names that people type are compared.
bool CsEqualNc(std::string_view a, std::string_view b);

// Position of the pattern in the text without regard to case; npos when absent.
std::size_t CsFindNc(std::string_view pattern, std::string_view text);

// -1, 0 or 1: the natural order of names, without regard to case and with A2 before A10. Pairs
// compare well, but it is no total order: sort with CsSortNat, never with std::sort.
int CsCompNat(std::string_view a, std::string_view b);

}  // namespace korvelt

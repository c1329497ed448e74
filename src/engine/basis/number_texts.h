// Numbers as the engineer types them and as the engine shows them.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// Reads a number, also with D as its exponent. False: the text is something else, such as a name;
// the number is untouched then.
[[nodiscard]] bool CVTXRL(std::string_view text, double& number);

// A number in the usual form, with at most 9 digits in 16 characters. With more digits, appended to
// a text: CSADDD.
std::string RPFMRL(double number);

// The same, with more digits where the number has more: for dialogs, which store again what a
// person has left as it was.
std::string exactLabel(double number);

}  // namespace korvelt

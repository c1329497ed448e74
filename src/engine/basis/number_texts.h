// Numbers as the engineer types them and as the engine shows them.
#pragma once

#include <string>
#include <string_view>

namespace korvelt {

// Reads a number that may also be a name. 0: it is a number, also with D as its exponent; -1: the
// text is blank, -2: it is something else. The number is untouched then.
[[nodiscard]] int CVTXRL(std::string_view text, double& number);

// A number in the usual form, with at most 9 digits in 16 characters. With more digits, appended to
// a text: CSADDD.
std::string RPFMRL(double number);

}  // namespace korvelt

// What the reports of functions have in common.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/listing/report_table.h"

namespace korvelt {

// The name of a sub-library, also of those for functions of the engineer.
std::string libraryOf(int subLibrary);

// Which derivatives a function has formulas for, in words.
std::string_view textOfDerivatives(int derivatives);

// The text of a formula without its blanks, in the table at hand: a label in the first field, the
// text from the second one on.
void RPFMLN(ReportTable& table, const std::vector<std::string>& lines);

}  // namespace korvelt

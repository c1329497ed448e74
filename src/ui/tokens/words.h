// Words that people type. A word stands for a label when it abbreviates it hyphen by hyphen
// ("PR-AN" for "Print Analysis"), or matches it with the wildcards "*" and "&"; case is ignored.
// Code: words.cpp
#pragma once

#include <string>
#include <string_view>

#include "ui/dialogs/value_types.h"

namespace korvelt {

// A label as a word that can be typed: trimmed, blanks as "-".
std::string QuWordNorm(std::string_view label);
std::string QuWordUpper(std::string_view label);

// The names that match the pattern, all without one, in their order.
Strings QuWordList(std::string_view pattern, const Strings& names);

// Adds the names in columns to the pending message, or that nothing matches the pattern.
void QuWordListShow(const Strings& names, std::string_view pattern);

}  // namespace korvelt

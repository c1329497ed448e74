// Whether a typed text is a value of a given kind within its bounds.
// Code: value_checks.cpp
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/dialogs/value_types.h"

namespace korvelt {

enum class ValueCheck { Valid, NoValue, TooSmall, TooLarge };

// Only the first interval counts.
ValueCheck QuCheckInteger(std::string_view text, const std::vector<Interval>& bounds = {});
ValueCheck QuCheckReal(std::string_view text, const std::vector<Interval>& bounds = {});
ValueCheck QuCheckDouble(std::string_view text, const std::vector<Interval>& bounds = {});

// A letter or digit, then letters, digits, "_" and "-".
bool QuCheckName(std::string_view text);

// Why a model cannot store a text, as a sentence that shows the first character that is not ASCII;
// empty when it can.
std::string whyNotStored(std::string_view text);

}  // namespace korvelt

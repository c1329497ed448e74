// Numbers as the texts that items hold. Such a text has all digits that its value needs to come
// back unchanged. People are shown the usual number of digits, and may type what they were shown.
// Code: number_texts.cpp
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/dialogs/value_types.h"

namespace korvelt {

// The value as prompts and lists show it; texts that are no numbers stay as they are.
std::string shownValue(const std::string& value, ValueType type);
Strings shownValues(Strings values, ValueType type);

// The positions of the values that a typed number is equal to, or else of those that are shown so.
std::vector<int> numbersLike(std::string_view typed, const Strings& values, ValueType type);

}  // namespace korvelt

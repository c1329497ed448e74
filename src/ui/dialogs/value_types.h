// The kinds of values that dialogs hold, and the intervals that bound them.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace korvelt {

using Strings = std::vector<std::string>;

enum class ValueType { Integer, Real, Double, Name, Filename, Dirname, Text };

constexpr bool isNumeric(ValueType type) { return type <= ValueType::Double; }

// The values a field accepts. An end without a value sets no bound.
struct Interval {
  struct End {
    double value;
    bool included;
  };
  std::optional<End> lower;
  std::optional<End> upper;
};

}  // namespace korvelt

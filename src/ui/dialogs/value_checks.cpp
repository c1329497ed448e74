#include "ui/dialogs/value_checks.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/numbers.h"
#include "base/text.h"

namespace korvelt {
namespace {

ValueCheck inBounds(double value, const std::vector<Interval>& bounds) {
  if (bounds.empty()) return ValueCheck::Valid;
  const Interval& interval = bounds.front();
  if (const auto& end = interval.lower;
      end && (end->included ? value < end->value : value <= end->value))
    return ValueCheck::TooSmall;
  if (const auto& end = interval.upper;
      end && (end->included ? value > end->value : value >= end->value))
    return ValueCheck::TooLarge;
  return ValueCheck::Valid;
}

// A number within plus and minus `largest`.
ValueCheck checkNumber(std::string_view text, double largest, bool whole,
                       const std::vector<Interval>& bounds) {
  double value;
  if (!CsToDbl(text, value) || !(std::fabs(value) <= largest)) return ValueCheck::NoValue;
  if (whole && value != std::floor(value)) return ValueCheck::NoValue;
  return inBounds(value, bounds);
}

}  // namespace

ValueCheck QuCheckInteger(std::string_view text, const std::vector<Interval>& bounds) {
  return checkNumber(text, std::numeric_limits<int>::max(), true, bounds);
}

ValueCheck QuCheckReal(std::string_view text, const std::vector<Interval>& bounds) {
  return checkNumber(text, std::numeric_limits<float>::max(), false, bounds);
}

ValueCheck QuCheckDouble(std::string_view text, const std::vector<Interval>& bounds) {
  return checkNumber(text, std::numeric_limits<double>::max(), false, bounds);
}

bool QuCheckName(std::string_view text) {
  const auto isPlain = [](char c) { return isLetter(c) || isDigit(c); };
  return !text.empty() && isPlain(text.front()) &&
         std::all_of(text.begin(), text.end(),
                     [&](char c) { return isPlain(c) || c == '_' || c == '-'; });
}

std::string whyNotStored(std::string_view text) {
  const std::string_view foreign = firstNonAscii(text);
  if (foreign.empty()) return {};
  return std::string(text) + " holds " + std::string(foreign) +
         ", a character that a model cannot store.\n";
}

}  // namespace korvelt

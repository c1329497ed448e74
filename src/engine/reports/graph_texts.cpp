#include "engine/reports/graph_texts.h"

#include "base/numbers.h"
#include "base/text.h"

namespace korvelt {

std::string labelledText(std::string_view label, std::string_view value) {
  constexpr int valueColumn = 14;
  std::string text(label.substr(0, valueColumn - 1));
  placeText(text, valueColumn, value);
  return text;
}

std::string labelledText(std::string_view label, double value) {
  constexpr int digits = 7;
  return labelledText(label, CSDBLT(value, digits));
}

}  // namespace korvelt

#include "ui/dialogs/number_texts.h"

#include "base/numbers.h"
#include "base/text_list.h"

namespace korvelt {
namespace {

// Only what a value has more than its usual form is taken away: "5" stays "5".
template <class Number>
std::string shortened(const std::string& text, bool (*read)(std::string_view, Number&),
                      std::string (*usualForm)(Number)) {
  Number value;
  return read(text, value) && text == exactText(value) ? usualForm(value) : text;
}

}  // namespace

std::string shownValue(const std::string& value, ValueType type) {
  if (type == ValueType::Real) return shortened(value, CsToReal, CsFromReal);
  if (type == ValueType::Double) return shortened(value, CsToDbl, CsFromDble);
  return value;
}

Strings shownValues(Strings values, ValueType type) {
  if (isNumeric(type))
    for (std::string& value : values) value = shownValue(value, type);
  return values;
}

std::vector<int> numbersLike(std::string_view typed, const Strings& values, ValueType type) {
  const auto equal = type == ValueType::Real ? CsArrEqReal : CsArrEqDbl;
  std::vector<int> places = equal(typed, values);
  return places.empty() ? equal(typed, shownValues(values, type)) : places;
}

}  // namespace korvelt

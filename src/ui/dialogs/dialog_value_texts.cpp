#include "base/numbers.h"
#include "base/text.h"
#include "ui/dialogs/dialog_values.h"
#include "ui/dialogs/value_checks.h"

namespace korvelt {
namespace {

constexpr ValueRead notValid{ValueRead::Reason::NotValid};

std::string asText(int value) { return std::to_string(value); }
std::string asText(float value) { return exactText(value); }
std::string asText(double value) { return exactText(value); }

bool read(std::string_view text, int& value) { return CsToInt(text, value); }
bool read(std::string_view text, float& value) { return CsToReal(text, value); }
bool read(std::string_view text, double& value) { return CsToDbl(text, value); }

template <class Number>
ValueRead getNumber(ValueRead (*get)(std::string_view, Number&), std::string_view ident,
                    std::string& text) {
  Number value;
  const ValueRead status = get(ident, value);
  if (status) text = asText(value);
  return status;
}

template <class Number>
ValueRead getNumbers(ValueRead (*get)(std::string_view, std::vector<Number>&),
                     std::string_view ident, Strings& texts) {
  std::vector<Number> values;
  const ValueRead status = get(ident, values);
  if (!status) return status;
  texts.clear();
  for (Number value : values) texts.push_back(asText(value));
  return {};
}

template <class Number>
ValueRead putNumber(void (*put)(std::string_view, Number), std::string_view ident,
                    std::string_view text) {
  Number value;
  if (!read(text, value)) return notValid;
  put(ident, value);
  return {};
}

template <class Number>
ValueRead putNumbers(void (*put)(std::string_view, std::span<const Number>), std::string_view ident,
                     const Strings& texts) {
  if (texts.size() == 1 && CsIsBlank(texts.front())) {
    XSUNDF(ident);
    return {};
  }
  std::vector<Number> values(texts.size());
  for (std::size_t i = 0; i < texts.size(); ++i)
    if (!read(texts[i], values[i])) return notValid;
  put(ident, values);
  return {};
}

}  // namespace

ValueRead QuAiGetValAsText(std::string_view ident, ValueType type, std::string& text) {
  if (type == ValueType::Integer) return getNumber(XSGINT, ident, text);
  if (type == ValueType::Real) return getNumber(XSGREA, ident, text);
  if (type == ValueType::Double) return getNumber(XSGDBL, ident, text);

  std::string held;
  if (const ValueRead status = XSGTXT(ident, held); !status) return status;
  if (type != ValueType::Text) {
    held = CsTrim(held);
    if (type == ValueType::Name && held.empty()) return {ValueRead::Reason::NoValue};
    // An empty file or folder name is a value: it stands for the current folder.
    if (held.empty()) held = " ";
  }
  text = held;
  return type == ValueType::Name && !QuCheckName(text) ? notValid : ValueRead{};
}

ValueRead QuAiGetVecAsText(std::string_view ident, ValueType type, Strings& texts) {
  if (type == ValueType::Integer) return getNumbers(XSGIVC, ident, texts);
  if (type == ValueType::Real) return getNumbers(XSGRVC, ident, texts);
  if (type == ValueType::Double) return getNumbers(XSGDVC, ident, texts);

  const ValueRead status = XSGTVC(ident, texts);
  if (status && type != ValueType::Text)
    for (std::string& text : texts) text = std::string(CsTrim(text));
  return status;
}

ValueRead QuAiPutValFromText(std::string_view ident, ValueType type, std::string_view text) {
  if (type == ValueType::Integer) return putNumber(XSPINT, ident, text);
  if (type == ValueType::Real) return putNumber(XSPREA, ident, text);
  if (type == ValueType::Double) return putNumber(XSPDBL, ident, text);
  if (type == ValueType::Name && !QuCheckName(text)) return notValid;
  XSPTXT(ident, text);
  return {};
}

ValueRead QuAiPutVecFromText(std::string_view ident, ValueType type, const Strings& texts) {
  if (texts.empty()) return {};
  if (type == ValueType::Integer) return putNumbers(XSPIVC, ident, texts);
  if (type == ValueType::Real) return putNumbers(XSPRVC, ident, texts);
  if (type == ValueType::Double) return putNumbers(XSPDVC, ident, texts);
  XSPTVC(ident, texts);
  return {};
}

}  // namespace korvelt

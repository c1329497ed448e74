#include "ui/fields/field_help.h"

#include <array>
#include <limits>

#include "base/numbers.h"
#include "base/text.h"
#include "ui/activation/named_lists.h"
#include "ui/dialogs/message_output.h"
#include "ui/dialogs/number_texts.h"
#include "ui/help/help.h"

namespace korvelt {
namespace {

struct Kind {
  std::string_view noun;
  std::string_view title;  // of the help text, then its lines
  std::array<std::string_view, 3> lines;
  std::string_view precision;  // "The smallest acceptable ... is"
  double largest = 0;
};

// In the order of the value types.
constexpr Kind kinds[] = {
    {"whole number",
     "Input of a whole number",
     {"A whole number can be entered in any format, as long as it transforms",
      "to a whole number. Programming expressions can also be used.",
      "Examples:    1000    1.0    2.1e3    $ 2.0**15 $"},
     "whole number",
     std::numeric_limits<int>::max()},
    {"numerical value",
     "Single precision numerical input",
     {"A single precision numerical value can be entered in free format.",
      "Programming expressions can also be used.",
      "Examples:     1000    1.055    2.1e-3    $ exp(3.2)*4.2 $"},
     "single precision value",
     std::numeric_limits<float>::max()},
    {"numerical value",
     "Double precision numerical input",
     {"A double precision numerical value can be entered in free format.",
      "Programming expressions can also be used.",
      "Examples:     1000    1.055    2.1e-3    $ exp(3.2)*4.2 $"},
     "double precision value",
     std::numeric_limits<double>::max()},
    {"name",
     "Input of a name",
     {"A name must start with a letter or digit (a-zA-Z0-9) and other",
      "characters must be letters (a-zA-Z), underscores (_), hyphens (-)", "or digits (0-9)."},
     {}},
    {"file name",
     "Input of a file name",
     {"A file name must be enclosed in '' if it contains blank(s)."},
     {}},
    {"directory name",
     "Input of a directory name",
     {"A directory name must be enclosed in '' if it contains blank(s)."},
     {}},
    {"text",
     "Text input",
     {"A text must be enclosed in '' if it contains blank(s) or special", "characters."},
     {}},
};

const Kind& kindOf(ValueType type) { return kinds[static_cast<int>(type)]; }

void showLimit(std::string_view which, const Kind& kind, double value) {
  std::string line = "The ";
  line.append(which).append(" acceptable ").append(kind.precision).append(" is: ");
  if (value > 0) line += "  ";  // below the digits of the smallest
  const bool isWhole = kind.largest == std::numeric_limits<int>::max();
  QuHelpLine(line + (isWhole ? std::to_string(static_cast<int>(value)) : CSDBLT(value, 6)));
}

void showRange(const Item& field, const Kind& kind) {
  QuMsgAppend("\n");
  const std::string bounds = boundsText(field);
  if (!bounds.empty()) QuHelpLine("The number must be" + bounds + ".");
  if (field.bounds.empty() || !field.bounds.front().lower)
    showLimit("smallest", kind, -kind.largest);
  if (field.bounds.empty() || !field.bounds.front().upper) showLimit("largest", kind, kind.largest);
}

void showRefusedValues(const Item& field) {
  bool first = true;
  for (const std::string& ident : field.notFromList) {
    const Strings& values = ListValues(ident);
    if (values.empty()) continue;
    if (first) QuMsgAppend("\n");
    if (first) QuHelpLine("It cannot be any of:");
    first = false;
    QuMsgColumns(shownValues(values, field.valueType));
  }
}

}  // namespace

std::string nounOf(ValueType type) { return std::string(kindOf(type).noun); }

std::string boundsText(const Item& field) {
  if (field.bounds.empty()) return {};
  const auto& [lower, upper] = field.bounds.front();
  std::string text;
  if (lower) text += (lower->included ? " >= " : " > ") + CsFromDble(lower->value);
  if (lower && upper) text += " and";
  if (upper) text += (upper->included ? " <= " : " < ") + CsFromDble(upper->value);
  return text;
}

void listFieldInput(const Item& field) {
  const Kind& kind = kindOf(field.valueType);
  std::string line = "<" + CsUpper(kind.noun) + ">";
  if (!isNumeric(field.valueType))
    line += " not longer than " + std::to_string(field.length) + " characters";
  QuHelpLine(line + boundsText(field) + ".");
}

void showFieldHelp(const Item& field) {
  QuHelpHeader(kindOf(field.valueType).title);
  explainField(field);
  QuHelpHeader({});
}

void explainField(const Item& field) {
  const Kind& kind = kindOf(field.valueType);
  for (std::string_view line : kind.lines)
    if (!line.empty()) QuHelpLine(line);
  if (isNumeric(field.valueType)) showRange(field, kind);
  showRefusedValues(field);
}

}  // namespace korvelt

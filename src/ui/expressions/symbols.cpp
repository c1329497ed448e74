#include "ui/expressions/symbols.h"

#include <algorithm>
#include <cstdio>
#include <numbers>
#include <vector>

#include "base/text.h"
#include "numerics/angles.h"
#include "ui/dialogs/message_output.h"
#include "ui/expressions/expressions.h"

namespace korvelt {
namespace {

struct Named {
  std::string name;
  double value;
};

const std::vector<Named> constants{{"pi", std::numbers::pi},
                                   {"e", std::numbers::e},
                                   {"deg", degreesPerRadian},  // radians * deg = degrees
                                   {"goldr", std::numbers::phi}};
std::vector<Named> variables;

template <class List>
auto find(List& list, std::string_view name) -> decltype(&*list.begin()) {
  const auto place = std::find_if(list.begin(), list.end(),
                                  [&](const auto& each) { return CsEqualNc(each.name, name); });
  return place == list.end() ? nullptr : &*place;
}

template <class List>
Strings namesOf(const List& list) {
  Strings names;
  for (const auto& each : list) names.emplace_back(each.name);
  return names;
}

}  // namespace

Symbol findSymbol(std::string_view name) {
  using enum Symbol::Type;
  if (const Named* variable = find(variables, name)) return {Variable, variable->value};
  if (const Named* constant = find(constants, name)) return {Constant, constant->value};
  const std::span<const BuiltIn> functions = builtInFunctions(), procedures = builtInProcedures();
  if (const BuiltIn* function = find(functions, name)) return {Function, 0, function};
  if (const BuiltIn* procedure = find(procedures, name)) return {Procedure, 0, procedure};
  return {};
}

std::string shownValue(double value) {
  char text[32];
  std::snprintf(text, sizeof text, "%.10g", value);
  return text;
}

std::string describeSymbol(std::string_view name) {
  const Symbol symbol = findSymbol(name);
  if (symbol.routine) return std::string(symbol.routine->description);
  if (symbol.type == Symbol::Type::Undefined) return std::string(name) + " is undefined";
  const bool isConstant = symbol.type == Symbol::Type::Constant;
  return std::string(name) + " = " + shownValue(symbol.value) + " is a " +
         (isConstant ? "constant" : "variable");
}

void QuTtySymSetVar(std::string_view name, double value) {
  if (Named* variable = find(variables, name))
    variable->value = value;
  else if (findSymbol(name).type == Symbol::Type::Undefined)
    variables.push_back({std::string(name), value});
}

void forgetVariable(std::string_view name) {
  std::erase_if(variables, [&](const Named& each) { return CsEqualNc(each.name, name); });
}

void QuTtySymHelp(SymbolKind kind) {
  switch (kind) {
    case SymbolKind::Constants:
      QuMsgAppend("  Constants cannot be changed.\n  The following constants are available:\n");
      return QuMsgColumns(namesOf(constants));
    case SymbolKind::Functions:
      QuMsgAppend("  The following builtin functions are available:\n");
      return QuMsgColumns(namesOf(builtInFunctions()));
    case SymbolKind::Procedures:
      QuMsgAppend("  The following builtin procedures are available:\n");
      return QuMsgColumns(namesOf(builtInProcedures()));
    case SymbolKind::Variables:
      QuMsgAppend(
          "  Variables are assigned a value using the syntax:\n"
          "      name = expression\n"
          "  The name of a variable must start with a-z or A-Z.  The following\n"
          "  letters can be a-z A-Z _ or 0-9.\n");
      QuMsgAppend(variables.empty() ? "  No variables have been defined\n"
                                    : "  The following variables have been defined:\n");
      return QuMsgColumns(namesOf(variables));
  }
}

}  // namespace korvelt

// Function Option: a setting of a function, or of a variable on a function.
#include <algorithm>
#include <array>

#include "base/messages.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"
#include "enginedesk/dialogs/callbacks.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "enginedesk/reports/option_texts.h"
#include "ui/session.h"

namespace korvelt {
namespace {

using Kind = FunctionOption::Kind;

// Of these items only that for the kind of option applies.
struct ValueItem {
  Kind kind;
  std::string_view ident;
};
constexpr ValueItem valueItems[] = {{Kind::Menu, "FuOpMe"},
                                    {Kind::Text, "FuOpTx"},
                                    {Kind::Real, "FuOpDb"},
                                    {Kind::Integer, "FuOpIn"},
                                    {Kind::File, "FuOpFi"}};

struct Owner {
  ModelObject kind = ModelObject::Function;
  std::string name;
  int record = noRecord;
  FunctionShape shape = {};
  FunctionOptions options = {};
};

// The function or variable in the dialog; false: there is none yet, or it has no options.
bool readOwner(Owner& owner) {
  std::string what;
  if (!XSGTXT("FunVar", what)) return false;
  const bool isVariable = what == "Variable";
  owner.kind = isVariable ? ModelObject::Variable : ModelObject::Function;
  if (!XSGTXT(isVariable ? "Varnam" : "Funnam", owner.name)) return false;
  owner.record = PDFIRE(owner.kind, owner.name);
  if (owner.record == noRecord) return false;
  const Status status = isVariable ? describeFunctionOfVariable(owner.record, owner.shape)
                                   : describeFunction(owner.record, owner.shape);
  return status == Status::Ok && PIGEFO(owner.record, owner.options) == Status::Ok &&
         owner.options.size() == owner.shape.options.size() && !owner.options.empty();
}

// The place of the chosen option; that of the first one as long as another object's is chosen.
std::size_t chosenOption(const Owner& owner) {
  std::string name;
  (void)XSGTXT("FunOpt", name);
  const auto& rules = owner.shape.options;
  const auto found = std::ranges::find(rules, name, &FunctionOptionRule::name);
  return found == rules.end() ? 0 : static_cast<std::size_t>(found - rules.begin());
}

void showValue(std::string_view ident, const FunctionOption& option,
               const FunctionOptionRule& rule) {
  switch (option.kind) {
    case Kind::Real:
      return XSPDBL(ident, option.real);
    case Kind::Integer:
      return XSPINT(ident, option.integer);
    default:
      return showText(ident, textOf(option, rule));
  }
}

Status show(const DialogCall& call) {
  Owner owner;
  if (!readOwner(owner)) return Status::Ok;
  const std::size_t place = call.has("+Opt+") ? chosenOption(owner) : 0;
  XSPTXT("FunOpt", owner.shape.options[place].name);
  const FunctionOption& option = owner.options[place];
  for (const auto& [kind, ident] : valueItems) {
    validate(ident, kind == option.kind);
    if (kind == option.kind) showValue(ident, option, owner.shape.options[place]);
  }
  return Status::Ok;
}

Status fill(const DialogCall& call) {
  Owner owner;
  std::vector<std::string> names;
  const bool isKnown = readOwner(owner);
  if (call.has("+Val+")) {
    if (isKnown) names = owner.shape.options[chosenOption(owner)].entries;
    return fillIn("FuOpMe", names);
  }
  if (isKnown)
    for (const FunctionOptionRule& rule : owner.shape.options) names.push_back(rule.name);
  return fillIn("FunOpt", names);
}

Status accept(DialogCall& call) {
  Owner owner;
  if (!readOwner(owner)) return refuseInput("No function with options has been selected");
  const std::size_t place = chosenOption(owner);
  const std::string& name = owner.shape.options[place].name;
  const Kind kind = owner.options[place].kind;
  const std::string_view ident = std::ranges::find(valueItems, kind, &ValueItem::kind)->ident;
  OptionValue value;
  std::string text;
  if (kind == Kind::Real) {
    if (!call.get(ident, name, value.emplace<double>())) return Status::Failed;
    text = asText(std::get<double>(value));
  } else if (kind == Kind::Integer) {
    if (!call.get(ident, name, value.emplace<int>())) return Status::Failed;
    text = std::to_string(std::get<int>(value));
  } else {
    if (!call.get(ident, name, text)) return Status::Failed;
    value = std::string_view(text);
  }
  if (PIASFO(owner.kind, owner.name, name, value) != Status::Ok) return Status::Failed;
  say(Level::Information, "Option", name, "for",
      owner.kind == ModelObject::Variable ? "variable" : "function", owner.name,
      "is set to:", text);
  return Status::Ok;
}

Answer CBASFO(std::string_view action) {
  return dialogCallback("CBASFO", action, [](DialogCall& call) {
    if (!call.has("Ass+FOp+")) return call.unknownAction();
    if (call.has("+Acc")) return accept(call);
    return call.has("+Fil") ? fill(call) : show(call);
  });
}

}  // namespace

void fileFunctionOptionDialog() { AIRGCB("CBASFO", CBASFO); }

}  // namespace korvelt

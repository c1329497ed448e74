#include "base/messages.h"
#include "engine/functions/function_queries.h"
#include "enginedesk/dialogs/dialog_parts.h"
#include "enginedesk/dialogs/variable_pages.h"

namespace korvelt {
namespace {

// The function in the dialog. False: there is none yet, or that of the variable has been deleted.
bool readFunction(std::string& name, FunctionFacts& facts) {
  return XSGTXT("Func", name) && PIEXOB(ModelObject::Function, name) &&
         PIGEFN(name, facts) == Status::Ok;
}

// A function that takes any number of arguments has a free list of them; others have one value for
// each argument by its name.
bool hasNamedArguments(const FunctionFacts& facts) { return facts.arguments > 0; }

void showValues(const VariableDialog& dialog, const FunctionFacts& facts, bool isStored) {
  std::vector<std::string> values;
  if (isStored && PIFLVL(dialog.name, values) != Status::Ok) values.clear();
  const bool areNamed = hasNamedArguments(facts);
  if (isStored && areNamed) values.resize(demandedArguments(dialog.variable).size());
  showTexts(areNamed ? "ArgVal" : "ArgVec", values);
  XSUNDF(areNamed ? "ArgVec" : "ArgVal");
  if (facts.coordinates != 0) return;
  if (isStored)
    XSPINT("Dim", PIGEDM(dialog.variable));
  else
    XSUNDF("Dim");
}

}  // namespace

void showFunctionPage(VariableDialog& dialog) {
  FunctionOfVariable stored;
  const bool hasStored = PIISFV(dialog.variable) && PIGEFV(dialog.name, stored) == Status::Ok;
  if (!dialog.isNew && !dialog.call.has("+Fun")) showText("Func", stored.function);
  std::string name;
  FunctionFacts facts;
  const bool isKnown = readFunction(name, facts);
  validate("Dim", isKnown && facts.coordinates == 0);
  validate("ArgVal", isKnown && hasNamedArguments(facts));
  validate("ArgVec", isKnown && !hasNamedArguments(facts));
  if (isKnown && !dialog.isNew)
    showValues(dialog, facts, hasStored && CsEqualNc(name, stored.function));
}

void offerArguments(const VariableDialog& dialog) {
  std::string name;
  FunctionFacts facts;
  std::vector<std::string> names;
  if (readFunction(name, facts) && hasNamedArguments(facts)) {
    FunctionOfVariable stored;
    // The options of a variable can give its arguments other names.
    if (PIISFV(dialog.variable) && PIGEFV(dialog.name, stored) == Status::Ok &&
        CsEqualNc(name, stored.function))
      names = demandedArguments(dialog.variable);
    else if (PIFLAR(name, facts.arguments, names) != Status::Ok)
      names.clear();
  }
  showTexts("ArgVal", names);
}

Status acceptFunction(VariableDialog& dialog) {
  std::string name;
  FunctionFacts facts;
  if (!dialog.call.get("Func", "Function", name)) return Status::Failed;
  if (PIGEFN(name, facts) != Status::Ok) return Status::Failed;
  int dimension = facts.coordinates;
  if (dimension == 0 && !XSGINT("Dim", dimension))
    return refuseInput("Please specify a dimension for the", name, "function.");
  std::vector<std::string> texts;
  InputValues arguments;
  (void)XSGTVC(hasNamedArguments(facts) ? "ArgVal" : "ArgVec", texts);
  if (!readInputs(texts, "argument value", arguments)) return Status::Failed;

  const auto write = dialog.isNew ? PICRFV : PICHFV;
  if (write(dialog.name, dialog.description, name, dimension, arguments) != Status::Ok)
    return Status::Failed;
  say(Level::Information, dialog.done(), dialog.name, dialog.as(), name + "(", joined(texts), ")");
  return Status::Ok;
}

}  // namespace korvelt

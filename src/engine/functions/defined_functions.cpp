#include "engine/functions/defined_functions.h"

#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/basis/finding.h"
#include "engine/functions/function_options.h"
#include "engine/functions/function_queries.h"

namespace korvelt {

const DefinedKind formulaKind = {subLibrary::formulas,
                                 "SYMBOLIC",
                                 "Symbolic function",
                                 "Symbolic Function",
                                 0,
                                 formulaRecord,
                                 formulaRecord.self,
                                 formulaRecord.key,
                                 formulaRecord.name,
                                 formulaRecord.description,
                                 formulaRecord.arguments,
                                 formulaRecord.nameLength,
                                 formulaRecord.descriptionLength,
                                 formulaRecord.argumentNames,
                                 formulaRecord.argumentDescriptions,
                                 functionRecord.formula};
const DefinedKind integralKind = {subLibrary::integrals,
                                  "INTEGRAL",
                                  "Integration function",
                                  "Integration Function",
                                  1,
                                  integralRecord,
                                  integralRecord.self,
                                  integralRecord.key,
                                  integralRecord.name,
                                  integralRecord.description,
                                  integralRecord.arguments,
                                  integralRecord.nameLength,
                                  integralRecord.descriptionLength,
                                  integralRecord.argumentNames,
                                  integralRecord.argumentDescriptions,
                                  functionRecord.integral};
const DefinedKind surfaceKind = {subLibrary::responseSurfaces,
                                 "RESPONSE FUNCTION",
                                 "response function",
                                 "response surface Function",
                                 2,
                                 surfaceRecord,
                                 surfaceRecord.self,
                                 surfaceRecord.key,
                                 surfaceRecord.name,
                                 surfaceRecord.description,
                                 surfaceRecord.arguments,
                                 surfaceRecord.nameLength,
                                 surfaceRecord.descriptionLength,
                                 surfaceRecord.argumentNames,
                                 surfaceRecord.argumentDescriptions,
                                 functionRecord.surface};

const DefinedKind* definedKind(int number) {
  for (const DefinedKind* kind : {&formulaKind, &integralKind, &surfaceKind})
    if (kind->subLibrary == number) return kind;
  return nullptr;
}

int functionWith(int subLibraryNumber, int number) {
  if (const LibraryFunction* library = FUNLBR(subLibraryNumber, number))
    return PDFIRE(ModelObject::Function, library->name);
  const DefinedKind* kind = definedKind(subLibraryNumber);
  if (kind == nullptr || number <= 0 || !DSRECX(number, kind->table)) return noRecord;
  const int function = PDFIRE(ModelObject::Function, get(number, kind->key));
  return function != noRecord && definitionOf(*kind, function) == number ? function : noRecord;
}

int definitionOf(const DefinedKind& kind, int function) {
  const int definition = get(function, kind.fromFunction);
  return definition > 0 && DSRECX(definition, kind.table) ? definition : noRecord;
}

FunctionHeading headingOf(const DefinedKind& kind, int definition) {
  FunctionHeading heading;
  int arguments = 0;
  get(definition, kind.name, heading.name, kind.description, heading.description, kind.arguments,
      arguments);
  const auto names = get(definition, kind.argumentNames);
  const auto descriptions = get(definition, kind.argumentDescriptions);
  for (std::size_t i = 0; i < names.size() && static_cast<int>(i) < arguments; ++i) {
    heading.arguments.push_back(
        {names[i], i < descriptions.size() ? descriptions[i] : std::string()});
  }
  return heading;
}

// ---- Making and changing

Status checkNewFunction(std::string_view name) {
  if (CsIsBlank(name)) return refuseNow("The function has no name");
  if (PDFIRE(ModelObject::Function, name) == noRecord) return Status::Ok;
  return refuseNow("A function with name " + std::string(name) + " already exists.");
}

Status createFunction(const DefinedKind& kind, const FunctionHeading& heading, int& function,
                      int& definition) {
  if (checkNewFunction(heading.name) != Status::Ok) return Status::Failed;
  int newFunction = noRecord, newDefinition = noRecord;
  if (DERECN(functionRecord, newFunction) != Status::Ok)
    return refuseNow("Database error: Cannot create new Function record");
  if (DERECN(kind.table, newDefinition) != Status::Ok) {
    say(Level::Warning,
        "Database error: Cannot create new " + std::string(kind.record) + " record");
    DERECD(newFunction);
    return Status::Failed;
  }
  const std::string name = heading.name.substr(0, 12);
  const std::string key = CsUpper(name);
  put(newFunction, functionRecord.self, newFunction, functionRecord.key, key, functionRecord.name,
      name, functionRecord.coordinates, 1, functionRecord.subLibrary, kind.subLibrary,
      functionRecord.number, newDefinition, functionRecord.options, noRecord,
      functionRecord.integral, noRecord, functionRecord.surface, noRecord, functionRecord.formula,
      noRecord);
  put(newFunction, kind.fromFunction, newDefinition);
  put(newDefinition, kind.self, newDefinition, kind.key, key, kind.name, name);
  if (writeHeading(kind, heading, newFunction, newDefinition) != Status::Ok) {
    deleteFunction(newFunction);
    return Status::Failed;
  }
  function = newFunction;
  definition = newDefinition;
  return Status::Ok;
}

Status findFunction(const DefinedKind& kind, std::string_view name, FindTo purpose, int& function,
                    int& definition) {
  const int found = PDFIRE(ModelObject::Function, name);
  if (found == noRecord || get(found, functionRecord.subLibrary) != kind.subLibrary ||
      definitionOf(kind, found) == noRecord) {
    if (found == noRecord && purpose == FindTo::Change && &kind != &formulaKind)
      return refuseNow("A function with name", name, "does not exist on the database.");
    return refuseNow(kind.title, "with name", name, "does not exist.");
  }
  function = found;
  definition = definitionOf(kind, found);
  return Status::Ok;
}

Status writeHeading(const DefinedKind& kind, const FunctionHeading& heading, int function,
                    int definition) {
  std::vector<std::string> names, descriptions;
  for (const FunctionLabel& argument : heading.arguments) {
    names.push_back(argument.name.substr(0, 12));
    descriptions.push_back(argument.description.substr(0, 80));
  }
  const int count = names.size();
  put(function, functionRecord.description, heading.description, functionRecord.arguments, count);
  put(definition, kind.description, heading.description, kind.arguments, count, kind.nameLength, 12,
      kind.descriptionLength, 80);
  return put(definition, kind.argumentNames, names) == Status::Ok &&
                 put(definition, kind.argumentDescriptions, descriptions) == Status::Ok
             ? Status::Ok
             : Status::Failed;
}

void deleteFunction(int function) {
  if (const DefinedKind* kind = definedKind(get(function, functionRecord.subLibrary))) {
    const int definition = definitionOf(*kind, function);
    if (definition != noRecord) {
      if (kind == &surfaceKind) PDDEFO(definition);
      DERECD(definition);
    }
  }
  PDDEFO(function);
  DERECD(function);
}

// ---- Names of arguments

Status checkArgumentNames(std::span<const FunctionLabel> arguments, std::vector<std::string>& names,
                          const ArgumentNameTexts& texts) {
  std::vector<std::string> checked;
  for (const FunctionLabel& argument : arguments) {
    const std::string name = CsUpper(CsTrim(argument.name.substr(0, 12)));
    const auto refuse = [&](std::string_view begin, std::string_view reason) {
      return refuseAt(Level::Usual, std::string(begin) + name + std::string(reason));
    };
    constexpr std::string_view illegal = "Illegal argument name: ";
    if (name.empty()) return refuse(illegal, ". There is a blank argument name.");
    if (!isLetter(name[0])) return refuse(illegal, ". Argument names must start with a letter.");
    for (const char c : name) {
      if (c == ' ') return refuse(illegal, texts.blankInside);
      if (isLetter(c) || isDigit(c) || c == '_') continue;
      return refuse(texts.illegalCharacter, std::string(". Illegal character: ") + c);
    }
    if (std::ranges::count(checked, name) > 0)
      return refuse(illegal, ". Another argument has this name.");
    checked.push_back(name);
  }
  names = std::move(checked);
  return Status::Ok;
}

}  // namespace korvelt

#include "engine/functions/function_queries.h"

#include <algorithm>

#include "base/messages.h"
#include "base/refusal.h"
#include "base/text.h"
#include "engine/basis/finding.h"
#include "engine/functions/defined_functions.h"
#include "engine/functions/function_options.h"

namespace korvelt {
namespace {

Status missing(std::string_view what, std::string_view name) {
  return refuseNow(what, trimEnd(name), "does not exist.");
}

// A function that takes any number of arguments, or gives any number of coordinates, is asked for
// `count` of them.
std::vector<std::string> namesOf(const std::function<FunctionLabel(int)>& label, int own,
                                 int count) {
  std::vector<std::string> names;
  for (int i = 1; i <= (own > 0 ? own : count); ++i)
    names.push_back(label ? label(i).name : std::string());
  return names;
}

// A function with the options of who uses it.
Status describeFor(int owner, std::string_view function, FunctionShape& shape) {
  const int record = PDFIRE(ModelObject::Function, function);
  if (record == noRecord) return missing("Function", function);
  FunctionOptions options;
  if (PIGEFO(owner, options) != Status::Ok) return Status::Failed;
  return describeFunction(record, options, shape);
}

// The function of a variable may have been deleted. Then it gives no names, and people are told
// elsewhere.
bool hasFunction(int variable) {
  return PDFIRE(ModelObject::Function, get(variable, variableRecord.reference)) != noRecord;
}

Status findShape(std::string_view function, FunctionShape& shape) {
  const int record = PDFIRE(ModelObject::Function, function);
  if (record == noRecord) return missing("Function", function);
  return describeFunction(record, shape);
}

}  // namespace

const LibraryFunction* libraryFunction(int function) {
  int library = 0, number = 0;
  get(function, functionRecord.subLibrary, library, functionRecord.number, number);
  return FUNLBR(library, number);
}

Status describeFunction(int function, FunctionShape& shape) {
  FunctionOptions options;
  if (PIGEFO(function, options) != Status::Ok) return Status::Failed;
  return describeFunction(function, options, shape);
}

Status describeFunction(int function, const FunctionOptions& options, FunctionShape& shape) {
  if (const LibraryFunction* library = libraryFunction(function)) {
    shape = library->describe(options);
    return Status::Ok;
  }
  const DefinedKind* kind = definedKind(get(function, functionRecord.subLibrary));
  const int definition = kind == nullptr ? noRecord : definitionOf(*kind, function);
  if (definition == noRecord)
    return refuseNow("The definition of function " + get(function, functionRecord.name) +
                     " does not exist.");
  const std::vector<FunctionLabel> arguments = headingOf(*kind, definition).arguments;
  shape = {.arguments = static_cast<int>(arguments.size()),
           .derivatives = kind->derivatives,
           .argument = labels(arguments)};
  return Status::Ok;
}

Status describeFunctionOfVariable(int variable, FunctionShape& shape) {
  return describeFor(variable, get(variable, variableRecord.reference), shape);
}

Status describeApproximated(int surface, FunctionShape& shape) {
  return describeFor(surface, get(surface, surfaceRecord.approximatedName), shape);
}

Status PIGEFN(std::string_view function, FunctionFacts& facts) {
  const int record = PDFIRE(ModelObject::Function, function);
  if (record == noRecord) return missing("Function", function);
  FunctionOptions options;
  if (PIGEFO(record, options) != Status::Ok) return Status::Failed;
  facts.record = record;
  facts.options = options.size();
  get(record, functionRecord.subLibrary, facts.subLibrary, functionRecord.coordinates,
      facts.coordinates, functionRecord.arguments, facts.arguments);
  return Status::Ok;
}

Status findCallee(std::string_view function, int arguments, std::string_view demand, int& record,
                  const FunctionOptions* options) {
  record = PDFIRE(ModelObject::Function, function);
  if (record == noRecord) return refuseNow("The function", function, "does not exist.");
  FunctionShape shape;
  const Status status = options == nullptr ? describeFunction(record, shape)
                                           : describeFunction(record, *options, shape);
  if (status != Status::Ok) return Status::Failed;
  if (shape.coordinates != 1)
    return refuseNow(function, "has dimension:", shape.coordinates, ":", demand);
  if (shape.arguments == 0 || shape.arguments == arguments) return Status::Ok;
  return refuseNow("Illegal number of arguments:", arguments,
                   "for function:", std::string(function) + ". Number of arguments must be",
                   shape.arguments);
}

Status PIFLAR(std::string_view function, int count, std::vector<std::string>& names) {
  FunctionShape shape;
  if (findShape(function, shape) != Status::Ok) return Status::Failed;
  names = namesOf(shape.argument, shape.arguments, count);
  return Status::Ok;
}

Status PIFLCN(std::string_view function, int count, std::vector<std::string>& names) {
  FunctionShape shape;
  if (findShape(function, shape) != Status::Ok) return Status::Failed;
  names = namesOf(shape.coordinate, shape.coordinates, count);
  return Status::Ok;
}

std::vector<std::string> argumentNamesOf(int variable) {
  FunctionShape shape;
  if (!hasFunction(variable) || describeFunctionOfVariable(variable, shape) != Status::Ok)
    return {};
  return namesOf(shape.argument, 0, DEDYNE(variable, variableRecord.values));
}

std::vector<std::string> demandedArguments(int variable) {
  FunctionShape shape;
  if (!hasFunction(variable) || describeFunctionOfVariable(variable, shape) != Status::Ok)
    return {};
  return namesOf(shape.argument, shape.arguments, DEDYNE(variable, variableRecord.values));
}

std::vector<std::string> coordinateNamesOf(int variable) {
  FunctionShape shape;
  if (!hasFunction(variable) || describeFunctionOfVariable(variable, shape) != Status::Ok)
    return {};
  return namesOf(shape.coordinate, 0, get(variable, variableRecord.dimension));
}

Status PIGESL(std::string_view subLibrary, std::vector<std::string>& functions) {
  const int record = PDFIRE(ModelObject::SubLibrary, subLibrary);
  if (record == noRecord) return missing("Sublibrary", subLibrary);
  functions = get(record, subLibraryRecord.functions);
  return Status::Ok;
}

int PDSLSL(const std::vector<std::string>& names) {
  for (const int each : recordsOf(subLibraryRecord)) put(each, subLibraryRecord.selected, 0);
  int unknown = 0;
  for (const std::string& name : names) {
    const int record = PDFIRE(ModelObject::SubLibrary, name);
    if (record != noRecord)
      put(record, subLibraryRecord.selected, 1);
    else
      say(unknown++ == 0 ? Level::Warning : Level::Information,
          {"Function library " + name + " does not exist"});
  }
  if (unknown == static_cast<int>(names.size())) {
    for (const int each : recordsOf(subLibraryRecord)) put(each, subLibraryRecord.selected, 1);
    say(Level::Note, {"None of the selected function libraries exist",
                      "All function libraries have been selected"});
  }
  return unknown;
}

}  // namespace korvelt

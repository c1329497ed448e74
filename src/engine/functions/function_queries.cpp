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

int missing(std::string_view what, std::string_view name) {
  return refuseNow(-1, what, trimEnd(name), "does not exist.");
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
int describeFor(int owner, std::string_view function, FunctionShape& shape) {
  const int record = PDFIRE(ModelObject::Function, function);
  if (record == noRecord) return missing("Function", function), 1;
  FunctionOptions options;
  if (PIGEFO(owner, options) != 0) return 1;
  return describeFunction(record, options, shape);
}

// The function of a variable may have been deleted. Then it gives no names, and people are told
// elsewhere.
bool hasFunction(int variable) {
  return PDFIRE(ModelObject::Function, get(variable, variableRecord.reference)) != noRecord;
}

int find(std::string_view function, FunctionShape& shape) {
  const int record = PDFIRE(ModelObject::Function, function);
  if (record == noRecord) return missing("Function", function);
  return describeFunction(record, shape) == 0 ? 0 : -1;
}

}  // namespace

const LibraryFunction* libraryFunction(int function) {
  int library = 0, number = 0;
  get(function, functionRecord.subLibrary, library, functionRecord.number, number);
  return FUNLBR(library, number);
}

int describeFunction(int function, FunctionShape& shape) {
  FunctionOptions options;
  if (PIGEFO(function, options) != 0) return 1;
  return describeFunction(function, options, shape);
}

int describeFunction(int function, const FunctionOptions& options, FunctionShape& shape) {
  if (const LibraryFunction* library = libraryFunction(function)) {
    shape = library->describe(options);
    return 0;
  }
  const DefinedKind* kind = definedKind(get(function, functionRecord.subLibrary));
  const int definition = kind == nullptr ? noRecord : definitionOf(*kind, function);
  if (definition == noRecord) {
    say(2,
        {"The definition of function " + get(function, functionRecord.name) + " does not exist."});
    return 1;
  }
  const std::vector<FunctionLabel> arguments = headingOf(*kind, definition).arguments;
  shape = {.arguments = static_cast<int>(arguments.size()),
           .derivatives = kind->derivatives,
           .argument = labels(arguments)};
  return 0;
}

int describeFunctionOfVariable(int variable, FunctionShape& shape) {
  return describeFor(variable, get(variable, variableRecord.reference), shape);
}

int describeApproximated(int surface, FunctionShape& shape) {
  return describeFor(surface, get(surface, surfaceRecord.approximatedName), shape);
}

int PIGEFN(std::string_view function, FunctionFacts& facts) {
  const int record = PDFIRE(ModelObject::Function, function);
  if (record == noRecord) return missing("Function", function);
  FunctionOptions options;
  if (PIGEFO(record, options) != 0) return -1;
  facts.record = record;
  facts.options = options.size();
  get(record, functionRecord.subLibrary, facts.subLibrary, functionRecord.coordinates,
      facts.coordinates, functionRecord.arguments, facts.arguments);
  return 0;
}

int findCallee(std::string_view function, int arguments, std::string_view demand, int& record,
               const FunctionOptions* options) {
  record = PDFIRE(ModelObject::Function, function);
  if (record == noRecord) return refuseNow(-1, "The function", function, "does not exist.");
  FunctionShape shape;
  const int status = options == nullptr ? describeFunction(record, shape)
                                        : describeFunction(record, *options, shape);
  if (status != 0) return -1;
  if (shape.coordinates != 1)
    return refuseNow(1, function, "has dimension:", shape.coordinates, ":", demand);
  if (shape.arguments == 0 || shape.arguments == arguments) return 0;
  return refuseNow(1, "Illegal number of arguments:", arguments,
                   "for function:", std::string(function) + ". Number of arguments must be",
                   shape.arguments);
}

int PIFLAR(std::string_view function, int count, std::vector<std::string>& names) {
  FunctionShape shape;
  if (const int status = find(function, shape); status != 0) return status;
  names = namesOf(shape.argument, shape.arguments, count);
  return 0;
}

int PIFLCN(std::string_view function, int count, std::vector<std::string>& names) {
  FunctionShape shape;
  if (const int status = find(function, shape); status != 0) return status;
  names = namesOf(shape.coordinate, shape.coordinates, count);
  return 0;
}

std::vector<std::string> argumentNamesOf(int variable) {
  FunctionShape shape;
  if (!hasFunction(variable) || describeFunctionOfVariable(variable, shape) != 0) return {};
  return namesOf(shape.argument, 0, DEDYNE(variable, variableRecord.values));
}

std::vector<std::string> demandedArguments(int variable) {
  FunctionShape shape;
  if (!hasFunction(variable) || describeFunctionOfVariable(variable, shape) != 0) return {};
  return namesOf(shape.argument, shape.arguments, DEDYNE(variable, variableRecord.values));
}

std::vector<std::string> coordinateNamesOf(int variable) {
  FunctionShape shape;
  if (!hasFunction(variable) || describeFunctionOfVariable(variable, shape) != 0) return {};
  return namesOf(shape.coordinate, 0, get(variable, variableRecord.dimension));
}

int PIGESL(std::string_view subLibrary, std::vector<std::string>& functions) {
  const int record = PDFIRE(ModelObject::SubLibrary, subLibrary);
  if (record == noRecord) return missing("Sublibrary", subLibrary);
  functions = get(record, subLibraryRecord.functions);
  return 0;
}

int PDSLSL(const std::vector<std::string>& names) {
  for (const int each : recordsOf(subLibraryRecord)) put(each, subLibraryRecord.selected, 0);
  int unknown = 0;
  for (const std::string& name : names) {
    const int record = PDFIRE(ModelObject::SubLibrary, name);
    if (record != noRecord)
      put(record, subLibraryRecord.selected, 1);
    else
      say(unknown++ == 0 ? 2 : 0, {"Function library " + name + " does not exist"});
  }
  if (unknown == static_cast<int>(names.size())) {
    for (const int each : recordsOf(subLibraryRecord)) put(each, subLibraryRecord.selected, 1);
    say(1, {"None of the selected function libraries exist",
            "All function libraries have been selected"});
  }
  return unknown;
}

}  // namespace korvelt

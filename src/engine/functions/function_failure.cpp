// What the user is told of a function that fails.
#include <sstream>

#include "base/messages.h"
#include "engine/functions/defined_functions.h"
#include "engine/functions/definition.h"
#include "engine/functions/function_queries.h"

namespace korvelt {

FunctionShape shapeOf(const FunctionDefinitions& functions, int index) {
  const FunctionDefinition& function = functions[index];
  if (const LibraryCall* call = std::get_if<LibraryCall>(&function.rule))
    return FUNLBR(call->subLibrary, call->number)->describe(call->options);
  FunctionShape shape;
  if (!DSRECX(function.record, functionRecord) ||
      describeFunction(function.record, shape) != Status::Ok)
    shape.arguments = function.arguments;
  return shape;
}

void leaveText(const FunctionFailure& failure) {
  std::istringstream lines(failure.text);
  for (std::string line; std::getline(lines, line);) MSGPUT(line);
}

void FUERRM(const FunctionDefinitions& functions, int index, const FunctionFailure& failure,
            std::string_view variable) {
  const FunctionDefinition& function = functions[index];
  const FunctionShape shape = shapeOf(functions, index);
  const LibraryCall* call = std::get_if<LibraryCall>(&function.rule);
  const DefinedKind& kind = std::holds_alternative<FormulaCode>(function.rule)    ? formulaKind
                            : std::holds_alternative<IntegralRule>(function.rule) ? integralKind
                                                                                  : surfaceKind;
  const std::string library =
      call != nullptr ? functionLibrary(call->subLibrary)->name : std::string(kind.library);

  line("Error: Function", "(" + library + ")", function.name + ".");
  if (!variable.empty()) MSGTXT(2, "Variable: " + std::string(variable) + ".");
  constexpr std::string_view asked[] = {"Option FUNCVAL: Function value",
                                        "Option DFUNC: Gradient value",
                                        "Option D2FUNC: Second derivative"};
  line(asked[static_cast<int>(failure.asked)], "not properly returned.");
  for (const auto& [coordinate, status] : failure.coordinates) {
    if (shape.coordinate) {
      line("Coordinate no.", coordinate, ":",
           shape.coordinate(coordinate).name + ": Error status:", status);
    } else {
      line("Error status:", status);
    }
  }
  MSGUSE(Level::Warning);

  int argument = 0;
  for (const double value : failure.arguments) {
    const std::string name = shape.argument ? shape.argument(++argument).name : std::string();
    line(name + ":", value);
  }
  if (!failure.arguments.empty()) MSGUSE(Level::Note);
  if (failure.text.empty()) return;
  leaveText(failure);
  MSGUSE(Level::Note);
}

Status FUNEVA(const FunctionDefinitions& functions, int index, Function& function, Numbers x,
              std::span<double> f) {
  const Status status = function.value(x, CallReason::FirstCall, f);
  if (status == Status::Failed) FUERRM(functions, index, function.failure());
  return status;
}

}  // namespace korvelt

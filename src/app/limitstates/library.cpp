#include "app/limitstates/library.h"

#include <algorithm>

#include "app/limitstates/limit_state.h"
#include "base/messages.h"

namespace korvelt {
namespace {

const std::vector<LimitStateFunction>& functions() {
  static const std::vector<LimitStateFunction> all{snFailureFunction(), snLifeFunction(),
                                                   stressFitFunction(), crackFailureFunction(),
                                                   crackLifeFunction(), lnCConversion()};
  return all;
}

}  // namespace

void fileFunctionLibrary() {
  SubLibrary library{.name = "KORVELT", .description = "KORVELT Function Library", .functions = {}};
  for (const LimitStateFunction& each : functions()) library.functions.push_back(each.function);
  FUNCLB() = {std::move(library)};
}

InputLists inputsOf(std::string_view function, const FunctionOptions& options) {
  const auto found = std::ranges::find(
      functions(), function, [](const LimitStateFunction& each) { return each.function.name; });
  return found == functions().end() ? InputLists() : found->inputs(options);
}

std::string takenMessage() {
  std::string all;
  while (const auto text = MSGGET()) all += (all.empty() ? "" : "\n") + *text;
  return all;
}

FunctionShape shapeOf(const InputLists& inputs) {
  std::vector<FunctionLabel> names;
  for (const InputArgument& argument : inputs.arguments)
    names.push_back({argument.name, argument.description});
  return {.arguments = static_cast<int>(names.size()),
          .options = inputs.options,
          .argument = labels(std::move(names))};
}

}  // namespace korvelt

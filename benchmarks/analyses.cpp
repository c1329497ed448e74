// A whole RUN of a formula, from its request to the stored result; also in a model that holds many
// other variables and results.
#include <benchmark/benchmark.h>

#include <string>

#include "base/messages.h"
#include "engine/driver/run.h"
#include "engine/functions/formulas.h"
#include "engine/objects/events.h"
#include "engine/objects/variables.h"
#include "engine_model.h"

namespace korvelt {
namespace {

void makeVariable(const std::string& name, double mean) {
  require(PICRDV(name, "", "Normal", "Mean-StD", {mean, 1}) == Status::Ok);
}

// An event of a formula over so many variables.
std::string makeEvent(int variables) {
  const std::string name = "E" + std::to_string(variables);
  if (PIEXOB(ModelObject::Event, name)) return name;
  std::vector<FunctionLabel> arguments;
  InputValues inputs;
  std::string formula = "30";
  for (int i = 1; i <= variables; ++i) {
    const std::string argument = "A" + std::to_string(i), variable = name + "V" + std::to_string(i);
    arguments.push_back({argument, ""});
    makeVariable(variable, 5);
    inputs.emplace_back(variable);
    formula += " - " + argument + "**2/" + std::to_string(variables);
  }
  require(PICRSF({{name + "F", "", arguments}, {formula}}) == Status::Ok);
  require(PICRFV(name + "G", "", name + "F", 1, inputs) == Status::Ok);
  require(PICRSE(name, "", name + "G", "<", 0) == Status::Ok);
  return name;
}

void fill(int variables, int results) {
  static int filled = 0;
  if (filled >= variables) return;
  for (; filled < variables; ++filled) makeVariable("X" + std::to_string(filled), 5);
  const AnalysisRequest request{.object = {ModelObject::Event, makeEvent(3)}};
  for (int i = 0; i < results; ++i)
    require(PIRUN(request) == Status::Ok && PISARE("R" + std::to_string(i), "") == Status::Ok);
}

// Arguments: variables of the formula; other variables and results in the model.
void run(benchmark::State& state) {
  static const EngineModel model;
  const HiddenMessages quiet(Hidden::All);
  fill(static_cast<int>(state.range(1)), static_cast<int>(state.range(2)));
  const AnalysisRequest request{
      .object = {ModelObject::Event, makeEvent(static_cast<int>(state.range(0)))}};
  for (auto _ : state) require(PIRUN(request) == Status::Ok);
}
BENCHMARK(run)
    ->Args({3, 0, 0})
    ->Args({10, 0, 0})
    ->Args({3, 10'000, 1000})
    ->Args({10, 10'000, 1000})
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace korvelt

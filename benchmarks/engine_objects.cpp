// Variables of a model: many are created, changed and deleted, in a time that grows with their
// number alone.
#include <benchmark/benchmark.h>

#include "base/messages.h"
#include "engine/objects/events.h"
#include "engine/objects/life.h"
#include "engine/objects/variables.h"
#include "engine_model.h"

using namespace korvelt;

namespace {

// Each fatigue point has a load, a margin that all share one resistance with, and an event.
void createChangeAndDelete(benchmark::State& state) {
  const int count = static_cast<int>(state.range(0));
  const HiddenMessages hidden(Hidden::Errors);
  for (auto _ : state) {
    const EngineModel model;
    require(PICRDV("R", "", "Normal", "Mean-StD", {200, 20}) == Status::Ok);
    std::vector<std::string> names;
    for (int i = 0; i < count / 2; ++i) {
      const std::string number = std::to_string(i), load = "L" + number, margin = "M" + number;
      require(PICRDV(load, "", "Normal", "Mean-StD", {120, 25}) == Status::Ok);
      require(PICRFV(margin, "", "Difference", 1, {"R", load}) == Status::Ok);
      require(PICRSE("E" + number, "", margin, "<", 0) == Status::Ok);
      names.insert(names.end(), {load, margin});
    }
    for (int i = 0; i < count / 2; ++i) {
      require(PICHDV("L" + std::to_string(i), "", "Gumbel", "Alpha-B", {0.02, 150}) == Status::Ok);
      require(PICHFV("M" + std::to_string(i), "", "Difference", 1, {"R", 100}) == Status::Ok);
    }
    require(PIDEOB(ModelObject::Variable, names).empty());
  }
  state.SetComplexityN(count);
}
BENCHMARK(createChangeAndDelete)
    ->Arg(1250)
    ->Arg(2500)
    ->Arg(5000)
    ->Arg(10000)
    ->Arg(20000)
    ->Unit(benchmark::kMillisecond)
    ->Complexity();

}  // namespace

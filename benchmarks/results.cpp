// What an analysis costs beside its computation: options from the settings, and a stored result.
#include <benchmark/benchmark.h>

#include "base/messages.h"
#include "engine/results/result_parts.h"
#include "engine_model.h"

namespace korvelt {
namespace {

void openModel() { static const EngineModel model; }

void storeResult() {
  ResultWriter writer;
  bool good = writer.open() == Status::Ok;
  for (const PartType type : {PartType::Common, PartType::CutSet}) {
    ResultPart part = writer.part({.type = type});
    part.put(item::betaForm, 2.5);
    part.put(item::importance, std::vector{50.0, 30.0, 20.0});
    part.put(item::objectName, "Failure");
    good = good && part.finish() == Status::Ok;
  }
  good = good && writer.finish(namedOptions(standardOptions()),
                               {std::vector(300, 1), std::vector(100, 1.0), "state"}) == Status::Ok;
  if (!good) std::abort();
}

void optionsFromSettings(benchmark::State& state) {
  openModel();
  for (auto _ : state) benchmark::DoNotOptimize(DROPTS(RunType::Probability));
}
BENCHMARK(optionsFromSettings);

// In a model that holds so many results already.
void storedResult(benchmark::State& state) {
  openModel();
  const HiddenMessages quiet(Hidden::All);
  for (int i = 0; i < state.range(0); ++i) {
    storeResult();
    if (PISARE("R" + std::to_string(i), "") != Status::Ok) std::abort();
  }
  for (auto _ : state) storeResult();
}
BENCHMARK(storedResult)->Arg(0)->Arg(1000);

}  // namespace
}  // namespace korvelt

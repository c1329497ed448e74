// A sample of a Monte Carlo simulation as RUN makes it, with a time limit (evaluation.cpp has the
// same loops by hand), and simulations along lines through standard normal space.
#include <benchmark/benchmark.h>

#include <string>

#include "base/messages.h"
#include "engine/basis/analysis_settings.h"
#include "engine/basis/option_settings.h"
#include "engine/driver/run.h"
#include "engine/functions/formulas.h"
#include "engine/objects/events.h"
#include "engine/objects/variables.h"
#include "engine_model.h"

namespace korvelt {
namespace {

void makeEvents() {
  static bool isMade = false;
  if (std::exchange(isMade, true)) return;
  static const EngineModel model;
  for (const char* name : {"R", "S"})
    require(PICRDV(name, "", "Normal", "Mean-StD", {200, 20}) == Status::Ok);
  require(PICRFV("MARGIN", "", "Difference", 1, {"R", "S"}) == Status::Ok);
  require(PICRSE("DIFFERENCE", "", "MARGIN", "<", 0) == Status::Ok);
  require(PICRSF({{"MINUS", "", {{"A", ""}, {"B", ""}}}, {"A - B"}}) == Status::Ok);
  require(PICRFV("WRITTEN", "", "MINUS", 1, {"R", "S"}) == Status::Ok);
  require(PICRSE("FORMULA", "", "WRITTEN", "<", 0) == Status::Ok);
  InputValues terms;
  for (int i = 0; i < 10; ++i) {
    const std::string name = "L" + std::to_string(i);
    require(PICRDV(name, "", "Lognormal", "Sigma-Mu-Low", {0.3, 2, 0}) == Status::Ok);
    terms.emplace_back(name);
  }
  require(PICRFV("TOTAL", "", "Sum", 1, terms) == Status::Ok);
  require(PICRSE("SUM", "", "TOTAL", "<", 0) == Status::Ok);
  require(PICRSE("STRONG", "", "R", ">", 210) == Status::Ok);
  require(PICRCE(EventType::Intersection, "BOTH", "", {"FORMULA", "STRONG"}) == Status::Ok);
  require(PICRCE(EventType::Conditioned, "GIVEN", "", {"FORMULA", "STRONG"}) == Status::Ok);
}

void monteCarlo(benchmark::State& state, const char* event) {
  const HiddenMessages quiet(Hidden::All);
  makeEvents();
  constexpr int samples = 1'000'000;
  set(analysisSettings.probability, AnalysisMethod::MonteCarlo);
  set(optionSettings.seedOption, OptionSettings::Seeds::Standard);
  set(optionSettings.monteCarlo.maxSamples, samples);
  for (auto _ : state) require(PIRUN({.object = {ModelObject::Event, event}}) == Status::Ok);
  state.SetItemsProcessed(state.iterations() * samples);
}
BENCHMARK_CAPTURE(monteCarlo, difference, "DIFFERENCE")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(monteCarlo, formula, "FORMULA")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(monteCarlo, sumOfTen, "SUM")->Unit(benchmark::kMillisecond);

void alongLines(benchmark::State& state, AnalysisMethod method, const Setting<int>& samplesOf,
                const char* event) {
  const HiddenMessages quiet(Hidden::All);
  makeEvents();
  constexpr int samples = 10'000;
  set(analysisSettings.probability, method);
  set(optionSettings.seedOption, OptionSettings::Seeds::Standard);
  set(optionSettings.importanceFactors, false);
  set(samplesOf, samples);
  for (auto _ : state) require(PIRUN({.object = {ModelObject::Event, event}}) == Status::Ok);
  state.SetItemsProcessed(state.iterations() * samples);
}
constexpr auto directional = AnalysisMethod::DirectionalSimulation;
constexpr auto axisOrthogonal = AnalysisMethod::AxisOrthogonalSimulation;
BENCHMARK_CAPTURE(alongLines, directional, directional, optionSettings.directional.maxSamples,
                  "FORMULA")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(alongLines, directionalOfTwo, directional, optionSettings.directional.maxSamples,
                  "BOTH")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(alongLines, directionalGiven, directional, optionSettings.directional.maxSamples,
                  "GIVEN")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(alongLines, axisOrthogonal, axisOrthogonal,
                  optionSettings.axisOrthogonal.maxSamples, "FORMULA")
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace korvelt

// What a failure probability over the service life asks of the crack growth: 10 time steps, each
// with a search for the design point of four uncertain values (ln C, ln A, the initial depth and
// a/c).
#include "physics/crack/crack_growth.h"

#include <benchmark/benchmark.h>

#include <cmath>

using namespace korvelt;

namespace {

CrackGrowthInput surfaceCrack() {
  CrackGrowthInput input;
  input.law = {.m = 3, .lnC = -29.3};
  input.geometry.thickness = 25;
  input.geometry.width = 1000;
  input.geometry.aspectRatio = 0.2;
  input.geometry.membraneRatio = 0.6;
  input.sizes = {.a0 = 0.15, .endDepth = 20, .endHalfLength = 490};
  input.stress = {StressType::WeibullAB, 0, std::exp(1.9), 0.8, 0.16 * 365 * 24 * 60 * 60};
  return input;
}

// Every iteration takes the value and its four derivatives.
void probability(benchmark::State& state, const CrackGrowthInput& start) {
  constexpr int timeSteps = 10, iterations = 6;
  int values = 0;
  for (auto _ : state) {
    CrackGrowthWork work;
    CrackGrowthInput input = start;
    values = 0;
    for (int time = 1; time <= timeSteps; ++time) {
      input.finalTime = 3 * time;
      for (int iteration = 0; iteration < iterations; ++iteration) {
        input.sizes.a0 = start.sizes.a0 * (1 + 0.1 * iteration);
        for (double* changed : {static_cast<double*>(nullptr), &input.law.lnC, &input.stress.scale,
                                &input.sizes.a0, &input.geometry.aspectRatio}) {
          const double before = changed ? *changed : 0;
          if (changed) *changed *= 1.001;
          double value = 0;
          if (LSVCGF(input, work, value) != Status::Ok) state.SkipWithError("failed");
          benchmark::DoNotOptimize(value);
          ++values;
          if (changed) *changed = before;
        }
      }
    }
  }
  state.counters["values"] = values;
}

void oneDimension(benchmark::State& state) { probability(state, surfaceCrack()); }
BENCHMARK(oneDimension)->Unit(benchmark::kMillisecond);

void oneDimensionAtWeldToe(benchmark::State& state) {
  CrackGrowthInput input = surfaceCrack();
  input.weld = {WeldType::PD6493, 1, 0.15, 30};
  probability(state, input);
}
BENCHMARK(oneDimensionAtWeldToe)->Unit(benchmark::kMillisecond);

void twoDimensions(benchmark::State& state) {
  CrackGrowthInput input = surfaceCrack();
  input.law.model = CrackModel::Paris2D;
  input.geometry.function = GeometryFunction::PlateSurface2D;
  probability(state, input);
}
BENCHMARK(twoDimensions)->Unit(benchmark::kMillisecond);

void twoDimensionsWithThreshold(benchmark::State& state) {
  CrackGrowthInput input = surfaceCrack();
  input.law = {.model = CrackModel::Paris2D, .m = 3, .lnC = -29.3, .threshold = 60};
  input.geometry.function = GeometryFunction::PlateSurface2D;
  probability(state, input);
}
BENCHMARK(twoDimensionsWithThreshold)->Unit(benchmark::kMillisecond);

}  // namespace

// Fits of distributions to long series of observations.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <vector>

#include "distributions/numbers.h"
#include "engine/fitting/fit.h"

using namespace korvelt;

namespace {

FitData observations(int count) {
  std::mt19937_64 generator(1);
  std::weibull_distribution<double> weibull(2, 10);
  FitData data;
  for (int i = 0; i < count; ++i) data.values.push_back(5 + weibull(generator));
  std::ranges::sort(data.values);
  data.weights.assign(data.values.size(), 1);
  return data;
}

void fit(benchmark::State& state, int family, int sequence) {
  const FitData data = observations(static_cast<int>(state.range(0)));
  const std::vector<FitParameter> parameters(3, {.isFitted = true});
  std::vector<double> values;
  for (auto _ : state) {
    if (DISFEN(family, sequence, data, parameters, values) != Status::Ok)
      state.SkipWithError("no fit");
    benchmark::DoNotOptimize(values.data());
  }
}

void weibull(benchmark::State& state) { fit(state, family::weibull, sequence::alphaBetaLow); }
BENCHMARK(weibull)->Arg(100)->Arg(5000)->Unit(benchmark::kMillisecond);

void gammaWithMean(benchmark::State& state) {
  fit(state, family::gamma, sequence::meanDeviationLow);
}
BENCHMARK(gammaWithMean)->Arg(5000)->Unit(benchmark::kMillisecond);

}  // namespace

#include <benchmark/benchmark.h>

#include "base/numbers.h"

namespace {

void usualForm(benchmark::State& state) {
  double value = 1.0 / 3;
  for (auto _ : state) benchmark::DoNotOptimize(korvelt::CSDBLT(value *= 1.000001));
}
BENCHMARK(usualForm);

void readNumber(benchmark::State& state) {
  double value = 0;
  for (auto _ : state) benchmark::DoNotOptimize(korvelt::CSTDBL("0.33333333333", value));
}
BENCHMARK(readNumber);

}  // namespace

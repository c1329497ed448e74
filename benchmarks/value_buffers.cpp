#include "base/value_buffers.h"

#include <benchmark/benchmark.h>

using namespace korvelt;

// A dialog callback asks for its items one after the other: 500 entries, as in a large dialog.
static void getFromLargeBuffer(benchmark::State& state) {
  std::vector<std::string> keys;
  for (int i = 0; i < 500; ++i) {
    keys.push_back("Item ident " + std::to_string(i));
    (void)BfPutInt(keys.back(), i);
  }
  std::size_t next = 0;
  for (auto _ : state) {
    int value = 0;
    benchmark::DoNotOptimize(BfGetInt(keys[next], value));
    benchmark::DoNotOptimize(value);
    next = next + 1 == keys.size() ? 0 : next + 1;
  }
}
BENCHMARK(getFromLargeBuffer);

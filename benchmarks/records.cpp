// Records of a directory in memory: creating, reading, finding.
#include <benchmark/benchmark.h>

#include <random>
#include <string>
#include <vector>

#include "database/directories.h"
#include "database/searches.h"

using namespace korvelt;

namespace {

constexpr int count = 100000;
constinit const struct : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(16, 500), "Name"};
  Field<int> number{*this, "NUM", kind::integerKey(500), "Number"};
  Field<double> value{*this, "VAL", "Value"};
} things{{"THG", "Thing"}};

struct Things {
  std::vector<int> records;
  std::vector<std::string> names;
  std::mt19937 random{1};

  Things() {
    DirectoryShape shape;
    if (DSDIRO(0, 1, DirectoryMode::Create, shape) != Opening::Done) std::abort();
    things.define();
    for (int i = 0; i < count; ++i) {
      int record;
      if (DSRECN(things, record) != Status::Ok) std::abort();
      names.push_back("P" + std::to_string(random() % 100000000));
      put(record, things.name, names.back(), things.number, static_cast<int>(random() >> 1),
          things.value, i * 0.5);
      records.push_back(record);
    }
  }
  ~Things() { (void)DSDIRS(0, 1, CloseMode::Forget); }
};

void createWithTwoKeysInRandomOrder(benchmark::State& state) {
  for (auto _ : state) Things();
}
BENCHMARK(createWithTwoKeysInRandomOrder)->Unit(benchmark::kMillisecond);

// Made once, and after the benchmark that makes its own.
Things& madeOnce() {
  static Things all;
  return all;
}

void readOneNumber(benchmark::State& state) {
  Things& all = madeOnce();
  for (auto _ : state)
    benchmark::DoNotOptimize(get(all.records[all.random() % count], things.value));
}
BENCHMARK(readOneNumber);

void findByTextKey(benchmark::State& state) {
  Things& all = madeOnce();
  for (auto _ : state)
    benchmark::DoNotOptimize(DSKEYC(things.name, all.names[all.random() % count]));
}
BENCHMARK(findByTextKey);

}  // namespace

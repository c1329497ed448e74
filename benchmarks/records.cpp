// Records of a directory in memory: creating, reading, finding.
#include <benchmark/benchmark.h>

#include <random>
#include <string>
#include <vector>

#include "database/directories.h"
#include "database/searches.h"
#include "database/tables.h"

using namespace korvelt;

namespace {

constexpr int count = 100000;
const Table things("THG");
const Field<std::string> name("THG.NAM");
const Field<int> number("THG.NUM");
const Field<double> value("THG.VAL");

struct Things {
  std::vector<int> records;
  std::vector<std::string> names;
  std::mt19937 random{1};

  Things() {
    DirectoryShape shape;
    if (DSDIRO(0, 1, DirectoryMode::Create, shape) != 0) std::abort();
    DSTAB("THG", "Thing");
    DSFLD("THG.NAM", kind::textKey(16, 500), "Name");
    DSFLD("THG.NUM", kind::integerKey(500), "Number");
    DSFLD("THG.VAL", kind::doubleReal, "Value");
    for (int i = 0; i < count; ++i) {
      int record;
      if (DSRECN(things, record) != 0) std::abort();
      names.push_back("P" + std::to_string(random() % 100000000));
      put(record, name, names.back(), number, static_cast<int>(random() >> 1), value, i * 0.5);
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
  for (auto _ : state) benchmark::DoNotOptimize(get(all.records[all.random() % count], value));
}
BENCHMARK(readOneNumber);

void findByTextKey(benchmark::State& state) {
  Things& all = madeOnce();
  for (auto _ : state) benchmark::DoNotOptimize(DSKEYC(name, all.names[all.random() % count]));
}
BENCHMARK(findByTextKey);

}  // namespace

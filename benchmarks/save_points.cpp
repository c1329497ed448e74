// A model file with few and with many records: saving one change, making and undoing it, and
// opening the file.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <string>

#include "database/model_changes.h"
#include "database/model_file.h"
#include "database/records.h"

using namespace korvelt;

namespace {

constexpr int unit = 12;
constinit const struct : TableDefinition {
  Field<std::string> name{*this, "NAM", kind::textKey(16, 500), "Name"};
  Field<double> value{*this, "VAL", "Value"};
} things{{"THG", "Thing"}};

struct Model {
  std::string file = std::filesystem::temp_directory_path() / "korvelt_benchmark.MOD";
  int last = noRecord;

  explicit Model(int64_t records) {
    int directories = 10;
    DirectoryShape shape{"", 0, 0, 1 << 28};
    if (DSDBFO(unit, FileStatus::Create, file, directories) != Opening::Done ||
        DSDIRO(unit, 1, DirectoryMode::Create, shape) != Opening::Done)
      std::abort();
    things.define();
    for (int64_t i = 0; i < records; ++i)
      if (DSRECN(things, last) != Status::Ok) std::abort();
    if (savePoint() != Status::Ok) std::abort();
  }
  ~Model() { (void)DSDBFS(unit, CloseMode::Remove); }
};

void saveOneChange(benchmark::State& state) {
  Model model(state.range(0));
  for (double number = 0; auto _ : state) {
    put(model.last, things.value, ++number);
    if (savePoint() != Status::Ok) std::abort();
  }
}
BENCHMARK(saveOneChange)
    ->Arg(1000)
    ->Arg(100000)
    ->Arg(2000000)
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

void saveNothing(benchmark::State& state) {
  Model model(state.range(0));
  for (auto _ : state)
    if (savePoint() != Status::Ok) std::abort();
}
BENCHMARK(saveNothing)->Arg(1000)->Arg(2000000)->UseRealTime()->Unit(benchmark::kMicrosecond);

// What a command costs beyond its own work.
void changeWithinACommand(benchmark::State& state) {
  Model model(state.range(0));
  for (double number = 0; auto _ : state) {
    const ModelChanges changes;
    put(model.last, things.value, ++number);
  }
}
BENCHMARK(changeWithinACommand)->Arg(1000)->Arg(2000000)->Unit(benchmark::kMicrosecond);

void undoACommand(benchmark::State& state) {
  Model model(state.range(0));
  for (double number = 0; auto _ : state) {
    ModelChanges changes;
    put(model.last, things.value, ++number);
    changes.undo();
  }
}
BENCHMARK(undoACommand)->Arg(1000)->Arg(2000000)->Unit(benchmark::kMicrosecond);

void openAndCheck(benchmark::State& state) {
  Model model(state.range(0));
  for (auto _ : state) {
    int directories;
    DirectoryShape shape;
    if (DSDBFS(unit, CloseMode::Forget) != Status::Ok ||
        DSDBFO(unit, FileStatus::Open, model.file, directories) != Opening::Done ||
        DSDIRO(unit, 1, DirectoryMode::ReadWrite, shape) != Opening::Done)
      std::abort();
  }
}
BENCHMARK(openAndCheck)
    ->Arg(1000)
    ->Arg(100000)
    ->Arg(2000000)
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace

// What it takes to turn the records of a model into the model of one analysis.
#include <benchmark/benchmark.h>

#include "base/messages.h"
#include "database/directories.h"
#include "database/dynamic_arrays.h"
#include "database/id_dictionary.h"
#include "database/settings.h"
#include "engine/functions/function_options.h"
#include "engine/model/set_up.h"
#include "engine/objects/events.h"
#include "engine/objects/variables.h"

namespace korvelt {
namespace {

void check(bool good) {
  if (!good) std::abort();
}

void openModel() {
  static const bool once = [] {
    DirectoryShape shape{.title = "", .tables = 144, .fields = 432};
    bool good = DSDIRO(0, 1, DirectoryMode::Create, shape) == Opening::Done;
    DEIDDF();
    dedydf();
    DADEFT();
    PIDFTB();
    good = good && DSDIRU(0, 1) == Status::Ok && DEIDRG() == Status::Ok;
    DASDIR(DSCDIR());
    return good && PIDFST() == Status::Ok && PILDFL() == Status::Ok;
  }();
  check(once);
}

Status normal(const std::string& name) { return PICRDV(name, "", "Normal", "Mean-StD", {200, 20}); }

// A function of so many random variables, in a model that holds so many others. All of these refer
// to one of its variables.
void setUp(benchmark::State& state) {
  openModel();
  const HiddenMessages quiet(Hidden::All);
  static int models = 0;
  const std::string prefix = "M" + std::to_string(++models) + "_";
  InputValues arguments;
  for (int i = 0; i < state.range(0); ++i) {
    const std::string name = prefix + std::to_string(i);
    check(normal(name) == Status::Ok);
    arguments.emplace_back(name);
  }
  for (int i = 0; i < state.range(1); ++i)
    check(PICRFV(prefix + "O" + std::to_string(i), "", "Sum", 1, {arguments[0], 1.0}) ==
          Status::Ok);
  check(PICRFV(prefix + "F", "", "Sum", 1, arguments) == Status::Ok);
  check(PICRSE(prefix + "E", "", prefix + "F", "<", 0) == Status::Ok);
  const int event = PDFIRE(ModelObject::Event, prefix + "E");
  const AnalysisOptions options = DROPTS(RunType::Probability);
  for (auto _ : state) {
    AnalysisModel model;
    check(readAnalysisModel({event, options}, model) == Status::Ok);
  }
}
BENCHMARK(setUp)->Args({3, 0})->Args({10, 0})->Args({100, 0})->Args({3, 10000});

}  // namespace
}  // namespace korvelt

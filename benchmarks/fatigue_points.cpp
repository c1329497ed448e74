// Fatigue points from a file of commands: each is created, described and analysed. A point must not
// cost more in a larger model.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/analyses/sn_analyses.h"
#include "app/limitstates/library.h"
#include "app/model.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "base/hooks.h"
#include "command_file.h"

using namespace korvelt;

namespace {

// 2,000 points must take less than 20 s.
void commandFile(benchmark::State& state) {
  std::string commands;
  for (int64_t i = 0; i < state.range(0); ++i) {
    const std::string point = "P" + std::to_string(i);
    commands += "CREATE FATIGUE-POINT " + point + " '' TUBE 0.9 0.032\n" + "ASSIGN STRESS-RANGE " +
                point + " WEIBULL-AB 15.7 1.25 0.16\n" + "ASSIGN UNCERTAINTY VALUE " + point +
                "-lnA STDV 0.2\n" + "ASSIGN SN-CURVE " + point + " NS-T-SEA\n" +
                "RUN SN-ANALYSIS FAILURE-PROBABILITY " + point + "\n";
  }
  playCommands(state, "points", commands);
}
BENCHMARK(commandFile)->Arg(50)->Arg(2000)->UseRealTime()->Unit(benchmark::kMillisecond);

int readyPoint() {
  fileFunctionLibrary();
  const std::string prefix = std::filesystem::temp_directory_path() / "korvelt_";
  int point = noRecord;
  if (KRVOPN(prefix, "point", ModelStatus::IsNew) != 0 ||
      FAPNEW({.name = "W1", .type = PointType::Tube, .width = 0.9, .thickness = 0.032}, point) !=
          0 ||
      setSNMSNC(snModels.of(point), "NS-T-SEA", 1) != 0) {
    std::abort();
  }
  const int stress = stressRanges.of(point);
  const std::pair<std::string_view, double> numbers[] = {
      {"lnA", 15.7}, {"1dB", 1.25}, {"nu0", 0.16}};
  for (const auto& [parameter, number] : numbers) {
    if (stressRanges.setValue(stress, parameter, number) != 0) std::abort();
  }
  stressRanges.setType(stress, StressRangeType::WeibullAB);
  return point;
}

// The failure probability of one point over 10 time steps must take less than 2 ms.
void failureProbability(benchmark::State& state) {
  hooks().showMessage = [](MessageKind, bool, std::string_view) {};
  static const int point = readyPoint();
  for (auto _ : state)
    if (SNMANF(RunMode::Probabilistic, point) != 0) return state.SkipWithError("no result");
}
BENCHMARK(failureProbability)->Unit(benchmark::kMillisecond);

}  // namespace

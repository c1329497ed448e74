// Fatigue points from a file of commands: each is created, described and analysed. A point must not
// cost more in a larger model.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/analyses/crack_analyses.h"
#include "app/analyses/inspection_planning.h"
#include "app/analyses/sn_analyses.h"
#include "app/limitstates/library.h"
#include "app/model.h"
#include "app/parameters/values.h"
#include "app/tables/crack_growth_models.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/geometry_functions.h"
#include "app/tables/inspection_plans.h"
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

void openModel() {
  static const bool isOpen = [] {
    hooks().showMessage = [](MessageKind, bool, std::string_view) {};
    fileFunctionLibrary();
    const std::string prefix = std::filesystem::temp_directory_path() / "korvelt_";
    return KRVOPN(prefix, "point", ModelStatus::IsNew) == Status::Ok;
  }();
  if (!isOpen) std::abort();
}

void set(const AppTable& table, Record<fatiguePoints> point,
         std::initializer_list<std::pair<std::string_view, double>> numbers) {
  for (const auto& [parameter, number] : numbers)
    if (table.setValue(table.of(point), parameter, number) != Status::Ok) std::abort();
}

Record<fatiguePoints> readyPoint() {
  openModel();
  Record<fatiguePoints> point;
  if (FAPNEW({.name = "W1", .type = PointType::Tube, .width = 0.9, .thickness = 0.032}, point) !=
          Status::Ok ||
      setSNMSNC(recordOf<snModels>(point), "NS-T-SEA", 1) != Status::Ok)
    std::abort();
  set(stressRanges, point, {{"lnA", 15.7}, {"1dB", 1.25}, {"nu0", 0.16}});
  recordOf<stressRanges>(point).setType(StressRangeType::WeibullAB);
  return point;
}

// The failure probability of one point over 10 time steps must take less than 2 ms.
void failureProbability(benchmark::State& state) {
  static const Record<fatiguePoints> point = readyPoint();
  for (auto _ : state)
    if (SNMANF(RunMode::Probabilistic, weldAt(point)) != Status::Ok)
      return state.SkipWithError("no result");
}
BENCHMARK(failureProbability)->Unit(benchmark::kMillisecond);

// A surface crack with four uncertain values: ln C, ln A, the initial depth and a/c.
Record<fatiguePoints> crackedPoint(const std::string& name, CrackGrowthType law,
                                   GeometryFunctionType geometry) {
  openModel();
  Record<fatiguePoints> point;
  if (FAPNEW({.name = name, .width = 1000, .thickness = 25}, point) != Status::Ok) std::abort();
  set(stressRanges, point, {{"lnA", 1.9}, {"1dB", 1.25}, {"nu0", 0.16}});
  recordOf<stressRanges>(point).setType(StressRangeType::WeibullAB);
  const int scale = recordOf<stressRanges>(point).value("lnA");
  if (setSDVVAL(scale, Uncertainty::Deviation, 0.2) != Status::Ok) std::abort();
  set(crackGrowthModels, point,
      {{"ITime", 0}, {"m", 3}, {"lnC", -29.3}, {"lCa", -29.3}, {"CaCc", 1}});
  recordOf<crackGrowthModels>(point).setType(law);
  set(geometryFunctions, point,
      {{"GFactor", 1},
       {"a0", 0.15},
       {"acrit", 20},
       {"ccrit", 490},
       {"acRatio", 0.2},
       {"MSRatio", 0.6}});
  recordOf<geometryFunctions>(point).setType(geometry);
  setCriticalDirection(recordOf<geometryFunctions>(point), CriticalDirection::Depth);
  return point;
}

// Over 10 time steps: less than 8 ms where the crack grows in depth, 100 ms where in length too.
void crackFailureProbability(benchmark::State& state) {
  static const Record<fatiguePoints> points[] = {
      crackedPoint("C1", CrackGrowthType::Paris1Dim, GeometryFunctionType::PlateSurface1D),
      crackedPoint("C2", CrackGrowthType::Paris2Dim, GeometryFunctionType::PlateSurface2D)};
  for (auto _ : state)
    if (CGMANF(RunMode::Probabilistic, weldAt(points[state.range(0) - 1])) != Status::Ok)
      return state.SkipWithError("no result");
}
BENCHMARK(crackFailureProbability)->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);

// Plans of six inspections for each point. One must take less than 1 s, and 100 points must take
// 100 times one.
void inspectionPlan(benchmark::State& state) {
  static const std::vector<Record<fatiguePoints>> all = [] {
    std::vector<Record<fatiguePoints>> points;
    for (int i = 1; i <= 100; ++i) {
      points.push_back(crackedPoint("I" + std::to_string(i), CrackGrowthType::Paris1Dim,
                                    GeometryFunctionType::PlateSurface1D));
      setFAPTAR(points.back(), {"Lifetime Reliability", 3.5});
      setInspectionQuality(points.back(), "LPODL-MPI-UW");
    }
    return points;
  }();
  const std::vector<Record<fatiguePoints>> points(all.begin(), all.begin() + state.range(0));
  for (auto _ : state) {
    if (IPLRUN({.name = "PLAN", .points = points}) != Status::Ok)
      return state.SkipWithError("no plan");
    state.PauseTiming();
    auto plan = recordNamed<inspectionPlans>("PLAN");
    state.counters["inspections"] = static_cast<double>(pointPlans(plan).back().inspections.size());
    if (IPLDEL(plan) != Status::Ok) std::abort();
    state.ResumeTiming();
  }
}
BENCHMARK(inspectionPlan)->Arg(1)->Arg(100)->Unit(benchmark::kMillisecond);

}  // namespace

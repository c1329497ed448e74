// The failure probability of a fatigue point in the sea over 10 time steps: 12 wave directions with
// spreading, a scatter diagram of 150 cells, 60 frequencies.
#include <benchmark/benchmark.h>

#include <cmath>
#include <filesystem>

#include "app/analyses/sn_analyses.h"
#include "app/limitstates/library.h"
#include "app/model.h"
#include "app/parameters/values.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/force_data.h"
#include "app/tables/sn_models.h"
#include "app/tables/stress_ranges.h"
#include "app/tables/wave_models.h"
#include "base/hooks.h"
#include "envfatigue/data/functions.h"
#include "envfatigue/data/transfer_functions.h"
#include "envfatigue/data/wave_directions.h"
#include "envfatigue/data/wave_statistics.h"

using namespace korvelt;

namespace {

constexpr int directions = 12;

void require(bool done) {
  if (!done) std::abort();
}

void makeWaves() {
  require(provideOnlyShape(functionType::piersonMoskowitz) == Status::Ok);
  require(setEFTFUN("COS2", {.type = "WAV-SPR-COS", .parameters = {2}}) == Status::Ok);
  WaveStatisticsData site{.type = "SCATTER", .parameters = {15, 10, 1}};
  double total = 0;
  for (int h = 0; h < 15; ++h) {
    for (int t = 0; t < 10; ++t) {
      const double hs = 0.5 + h, tz = 3.5 + t, off = t - 2.4 * std::sqrt(hs);
      const double probability = hs * std::exp(-hs / 1.5 - off * off / 2);
      total += probability;
      site.cells.push_back({hs, tz, probability, "PDPM1", "COS2"});
    }
  }
  for (SeaStateCell& cell : site.cells) cell.probability /= total;
  require(writeWaveStatistics("SITE", site) == Status::Ok);
  int record;
  require(waveModels.create("SITE", ScatterFit::None, record) == Status::Ok);

  for (int force = 0; force < 3; ++force) {
    std::vector<TransferPoint> points;
    for (int d = 0; d < directions; ++d) {
      for (int i = 1; i <= 60; ++i) {
        const double w = 0.05 * i,
                     size = 1e5 * (1 + std::cos(d - force)) / (0.1 + std::pow(w - 1, 2));
        points.push_back({30.0 * d - 180, w, std::polar(size, w * w + force)});
      }
    }
    require(EFCTRU("FORCE" + std::to_string(force), "", 70, points) == Status::Ok);
  }
  for (const double angle : EFGFDL())
    require(setEFGFDR(angle, {"", 1.0 / directions, "SITE"}) == Status::Ok);
}

Record<fatiguePoints> makePoint() {
  hooks().showMessage = [](MessageKind, bool, std::string_view) {};
  fileFunctionLibrary();
  const std::string prefix = std::filesystem::temp_directory_path() / "korvelt_";
  require(KRVOPN(prefix, "sea", ModelStatus::IsNew) == Status::Ok);
  makeWaves();
  Record<fatiguePoints> point;
  require(FAPNEW({.name = "W1", .type = PointType::Tube, .width = 900, .thickness = 32}, point) ==
          Status::Ok);
  require(writeSnCurve(
              "MINE", {.m0 = 3, .logN0 = 7, .logA0 = 12.164, .m1 = 5, .m2 = 5, .deviation = 0.2}) ==
          Status::Ok);
  require(setSNMSNC(recordOf<snModels>(point), "MINE", 1) == Status::Ok);
  const auto force =
      recordOf<forceData>(point);  // its common factor is uncertain from the beginning
  require(setFSIVAL(force, ForceDataType::Scf, {{3, 2, 2}, {1e-5, 5e-6, 5e-6}}) == Status::Ok);
  require(setFSILIN(force, {"FORCE0", "FORCE1", "FORCE2"}) == Status::Ok);
  recordOf<stressRanges>(point).setType(StressRangeType::SumRayleigh);
  require(setSDVVAL(recordOf<snModels>(point).value("MinerSum"), Uncertainty::Cov, 0.2) ==
          Status::Ok);
  return point;
}

Record<fatiguePoints> pointInTheSea() {
  static const Record<fatiguePoints> point = makePoint();
  return point;
}

// With an uncertain stress factor, curve and Miner sum: it is normally distributed and can be below
// 0, so samples tell the probability.
void failureProbability(benchmark::State& state) {
  const Record<fatiguePoints> point = pointInTheSea();
  for (auto _ : state)
    if (SNMANF(RunMode::Probabilistic, weldAt(point)) != Status::Ok)
      return state.SkipWithError("no result");
}
BENCHMARK(failureProbability)->Unit(benchmark::kMillisecond);

// Some seconds when the factors on the spectra and on a fitted scatter diagram are uncertain, too.
void withUncertainWaves(benchmark::State& state) {
  (void)pointInTheSea();
  const auto site = recordOf<waveModels>("SITE");
  setScatterFit(site, ScatterFit::Lognormal);
  for (const ParameterDescription& factor : waveModels.description().parameters)
    require(setSDVVAL(site.value(factor.name), Uncertainty::Cov, 0.05) == Status::Ok);
  failureProbability(state);
}
BENCHMARK(withUncertainWaves)->Unit(benchmark::kMillisecond);

}  // namespace

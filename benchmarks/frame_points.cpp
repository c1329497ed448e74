// Fatigue points on a frame whose results have 12 wave directions and 60 frequencies. Their SCFs
// depend on the forces, so that the load case with the largest one is sought too.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/model.h"
#include "app/tables/fatigue_points.h"
#include "app/tables/owner_lists.h"
#include "base/hooks.h"
#include "makeframe/make_frame.h"

using namespace korvelt;

namespace {

std::string frameText() {
  std::string text = R"(
section CHO GPIPE 0 1.0 0.04
section BRC GPIPE 0 0.5 0.02
joint 1 -2 0 0
joint 2 0 0 0
joint 3 2 0 0
joint 4 1 0 1.7320508
member C1 1 2 CHO CHORD CHORD
member C2 2 3 CHO CHORD CHORD
member B1 2 4 BRC BRACE NONE rule=EFTHYMIOU curve=NO-T-S
setting "SCF INFLUENCE METHOD" 1
)";
  for (int direction = 0; direction < 360; direction += 30)
    text += "forces B1 " + std::to_string(direction) + " 1e5 2e4 1e3 -1e4 -1e3\n";
  for (int k = 1; k <= 60; ++k) text += "response " + std::to_string(0.05 * k) + " 1 0.1\n";
  return text;
}

Status createPoint() {
  static int count = 0;
  NewPoint point{.name = "P" + std::to_string(++count), .type = PointType::Chord};
  point.hotspot = {HotSpotSide::Chord, "2", "B1", "Chord", 1};
  Record<fatiguePoints> record;
  return FAPNEW(point, record);
}

void openFrame() {
  static const bool isOpen = [] {
    hooks().showMessage = [](MessageKind, bool, std::string_view) {};
    const std::string folder = std::filesystem::temp_directory_path() / "korvelt_frame_points/";
    std::filesystem::create_directories(folder);
    return makeframe::makeFrame(frameText(), folder + "frame").empty() &&
           KRVOPN(folder, "frame", ModelStatus::IsOld) == Status::Ok;
  }();
  if (!isOpen) std::abort();
}

// Less than 20 ms, however many points the model has.
void createFramePoint(benchmark::State& state) {
  openFrame();
  while (static_cast<int64_t>(FAPLST("FAPall").size()) < state.range(0))
    if (createPoint() != Status::Ok) return state.SkipWithError("no point");
  for (auto _ : state)
    if (createPoint() != Status::Ok) return state.SkipWithError("no point");
}
BENCHMARK(createFramePoint)->Arg(0)->Arg(1000)->Iterations(100)->Unit(benchmark::kMillisecond);

}  // namespace

// A hidden view of 500 tubes, as a jacket has them, into a PostScript file.
#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdio>

#include "base/hooks.h"
#include "drawing/devices.h"
#include "drawing/displays.h"
#include "drawing/model_view.h"
#include "drawing/output.h"
#include "drawing/session.h"
#include "graphics/drivers/devices.h"

using namespace korvelt;

static void hiddenView(benchmark::State& state) {
  hooks().showMessage = [](MessageKind, bool, std::string_view) {};
  PVINIT("KORVELT", "", "PROG");
  plotSettings() = {.prefix = "/tmp/", .name = "hidden-display-benchmark"};
  (void)PVNDIS(DisplayType::View3D, "jacket");
  (void)PVSWIN(DisplayType::View3D, "jacket", {{-40, 40}, {-40, 40}, {-100, 20}});
  (void)PVSDEV(postScriptDevice);
  for (auto _ : state) {
    (void)PVBDRW();
    (void)PVBDIS(DisplayType::View3D, "jacket");
    (void)PVBHID(1);
    for (int i = 0; i < 500; ++i) {
      const double level = -95 + i / 20 * 4.5, angle = i * 0.314159, next = angle + 0.9;
      PVDTUB(i + 1, {30 * std::cos(angle), 30 * std::sin(angle), level},
             {30 * std::cos(next), 30 * std::sin(next), level + 4.5}, 0.6);
    }
    PVEHID();
    PVEDIS();
    if (PVEDRW() != Status::Ok) state.SkipWithError("not drawn");
    PVEXIT();
  }
  for (const char* const end : {".PS", ".PS.bak"})
    std::remove((plotSettings().prefix + plotSettings().name + end).c_str());
}
BENCHMARK(hiddenView)->Unit(benchmark::kMillisecond);

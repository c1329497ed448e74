// 10,000 typed commands, as a command file brings them: each fills a dialog and is journalled.
#include <benchmark/benchmark.h>

#include "ui/journal/journal.h"
#include "ui/line/loop.h"
#include "ui/session.h"

using namespace korvelt;

constexpr std::string_view description = R"(
TEST:
MenuBar
{
  PullDownMenu "Create" { RefCopy DialogBox Point }
  PullDownMenu "Delete" { RefCopy DialogBox Point }
  PullDownMenu "Define" { RefCopy DialogBox Point }
}
Point:
{
  DialogBox "Point" ActTxt "Point" CbkUpd ACT
  {
    Name "Name" Ident "Name"
    Text "Description" Ident "Text" Default " "
    Double "Life" Ident "Life" LastAsDef
    FinalButtons CbkAcc ACT Action ("OK","Cancel")
  }
}
)";

static void commands(benchmark::State& state) {
  AIRGCB("ACT", [](std::string_view) { return 0; });
  QuInit("Test", description);
  const std::string journal = "/tmp/korvelt_line_mode_benchmark.jnl";
  if (!QuJnlOpen(journal, true)) return state.SkipWithError("no journal");
  for (auto _ : state)
    for (int i = 0; i < 10000; ++i)
      QuLineInput("CREATE POINT P" + std::to_string(i) + " 'a point' 20.5\n");
  QuJnlFooter();
}
BENCHMARK(commands)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();

// 10,000 commands from a file: each fills a dialog and is journalled.
#include <benchmark/benchmark.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

#include "base/hooks.h"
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
  AIRGCB("ACT", [](std::string_view) { return Answer::Done; });
  QuInit("Test", description);
  // The lines are shown as they are read.
  static std::FILE* screen = std::fopen("/dev/null", "w");
  hooks().showMessage = [](MessageKind, bool, std::string_view text) {
    std::fwrite(text.data(), 1, text.size(), screen);
    std::fflush(screen);
  };
  const std::string folder = std::filesystem::temp_directory_path();
  const std::string commandFile = folder + "/korvelt_benchmark_commands.jnl";
  std::ofstream file(commandFile);
  for (int i = 0; i < 10000; ++i) file << "CREATE POINT P" << i << " 'a point' 20.5\n";
  file.close();

  if (!QuJnlOpen(folder + "/korvelt_benchmark.jnl", true)) return state.SkipWithError("no journal");
  for (auto _ : state) QuLineInput("@" + commandFile);
  QuJnlFooter();
}
BENCHMARK(commands)->Unit(benchmark::kMillisecond);

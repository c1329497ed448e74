// One command on the road of all commands: accepting a dialog of ten fields in a program with
// seventy named lists.
#include <benchmark/benchmark.h>

#include "ui/activation/activation.h"
#include "ui/description/description.h"
#include "ui/session.h"

using namespace korvelt;

static void acceptDialog(benchmark::State& state) {
  std::string text = "TEST:\n";
  for (int i = 0; i < 70; ++i) {
    const std::string name = "List" + std::to_string(i);
    text += "DefineList \"" + name + "\" Ident \"" + name + "\" CbkFil ACT\n";
  }
  text += "MenuBar { RefCopy DialogBox Life }\nLife: { DialogBox \"Life\" ActTxt \"Life\" {\n";
  for (int i = 0; i < 10; ++i)
    text += "Double \"Year\" Ident \"Year" + std::to_string(i) + "\" Default \"5\"\n";
  text += "PushButton \"OK\" CbkAcc ACT } }\n";

  AIRGCB("ACT", [](std::string_view) { return Answer::Done; });
  std::string error;
  const auto root = readDescription(text, error);
  if (!root) return state.SkipWithError(error.c_str());
  Item& dialog = *DialogFind(*root, "Life");
  Item& button = *dialog.children().back();
  for (auto _ : state) {
    QuItemActivate(dialog, From::Line);
    QuItemActivate(button, From::Line);
  }
}
BENCHMARK(acceptDialog)->Unit(benchmark::kMicrosecond);

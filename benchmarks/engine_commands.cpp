// Variables created, changed and deleted from a file of commands. One must not cost more in a
// larger model.
#include "command_file.h"

namespace {

void variables(benchmark::State& state) {
  std::string commands;
  const auto name = [](int64_t i) { return "V" + std::to_string(i); };
  for (int64_t i = 0; i < state.range(0); i += 2) {
    commands += "CREATE VARIABLE " + name(i) + " ' ' FIXED 3\n" + "CREATE VARIABLE " + name(i + 1) +
                " ' ' DISTRIBUTION Normal Mean-StD '" + name(i) + "' '2'\n";
  }
  for (int64_t i = 0; i < state.range(0); i += 2)
    commands += "CHANGE VARIABLE " + name(i) + " ' ' FIXED 4\n";
  for (int64_t i = state.range(0); i-- > 0;)
    commands += "DELETE VARIABLE ( ONLY " + name(i) + " )\n";
  playCommands(state, "variables", commands);
}
BENCHMARK(variables)->Arg(100)->Arg(1000)->Arg(10000)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace

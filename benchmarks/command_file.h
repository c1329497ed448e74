// Plays commands with the program that was built beside the benchmarks, on a new model.
#pragma once

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

// The counter tells the time for each of the objects that state.range(0) counts. What `before`
// holds is played first and not measured.
inline void playCommands(benchmark::State& state, const std::string& name,
                         const std::string& commands, const std::string& before = {}) {
  namespace fs = std::filesystem;
  const fs::path folder = fs::temp_directory_path() / ("korvelt_" + name);
  fs::create_directories(folder);
  const std::string program =
      fs::read_symlink("/proc/self/exe").parent_path().parent_path() / "korvelt";
  const auto prepare = [&](const std::string& played, const std::string& status) {
    std::ofstream(folder / "commands.cmd") << played;
    return "cd " + folder.string() + " && " + program + " /NAME=" + name + " /STATUS=" + status +
           " /FORCED-EXIT /COMMAND-FILE=commands.cmd </dev/null >/dev/null";
  };
  if (!before.empty() && std::system(prepare(before, "NEW").c_str()) != 0)
    return state.SkipWithError("the model could not be made");
  const std::string command = prepare(commands, before.empty() ? "NEW" : "OLD");
  for (auto _ : state)
    if (std::system(command.c_str()) != 0) return state.SkipWithError("the program has failed");
  state.counters["for each"] = benchmark::Counter(
      static_cast<double>(state.range(0)),
      benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
  fs::remove_all(folder);
}

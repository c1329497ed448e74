// makeframe TEXT NAME: makes the frame NAME.MOD and its results file NAME.ZUN.
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>

#include "database/model_file.h"
#include "makeframe/make_frame.h"

int main(int count, char** words) {
  if (count != 3) {
    std::cerr << "Usage: makeframe TEXT NAME   makes NAME.MOD and NAME.ZUN\n";
    return 2;
  }
  std::ifstream file(words[1]);
  if (!file) {
    std::cerr << "Cannot read " << words[1] << '\n';
    return 1;
  }
  const std::string text{std::istreambuf_iterator<char>(file), {}};
  korvelt::DSINIT();
  const std::string name = words[2];
  const auto timesOfFiles = [&] {
    std::map<std::string, std::filesystem::file_time_type> times;
    std::error_code missing;
    for (const std::string& each : {name + ".MOD", name + ".ZUN"})
      if (const auto time = std::filesystem::last_write_time(each, missing); !missing)
        times[each] = time;
    return times;
  };
  const auto before = timesOfFiles();
  const std::string problem = makeframe::makeFrame(text, name);
  if (!problem.empty()) std::cerr << problem << '\n';
  auto after = timesOfFiles();
  for (const auto& [older, time] : before)
    if (after[older] != time)
      std::cerr << "The older " << older << " is kept as " << older << ".bak\n";
  return problem.empty() ? 0 : 1;
}

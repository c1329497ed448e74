// For tests: whether another program waits, on a busy machine too.
#pragma once

#include <sys/types.h>

#include <filesystem>
#include <string>

#include "support/temporary_folder.h"

namespace korvelt {

// Whether none of its threads has anything to do or waits for a program that it has started.
inline bool isResting(pid_t process) {
  std::error_code ended;
  const std::string threads = "/proc/" + std::to_string(process) + "/task";
  for (const auto& thread : std::filesystem::directory_iterator(threads, ended)) {
    const std::string about = readFile(thread.path() / "stat");
    const std::size_t state = about.rfind(')') + 2;
    if (state < about.size() && about[state] != 'S' && about[state] != 'Z') return false;
    if (!readFile(thread.path() / "children").empty()) return false;
  }
  return true;
}

}  // namespace korvelt

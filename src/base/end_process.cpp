#include "base/end_process.h"

#include <cstdio>
#include <cstdlib>
#include <utility>

namespace korvelt {
namespace {
ProcessEnd replacement = nullptr;
}

void endProcess(int code) {
  std::fflush(nullptr);
  if (replacement) replacement(code);
  std::exit(code);
}

ProcessEnd replaceProcessEnd(ProcessEnd end) { return std::exchange(replacement, end); }

}  // namespace korvelt

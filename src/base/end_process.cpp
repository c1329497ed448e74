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
  // Output that was cut, such as on a full disc, must not pass for a complete one.
  if (std::ferror(stdout)) {
    std::fputs("Not all of the output could be written.\n", stderr);
    if (code == 0) code = 1;
  }
  if (replacement) replacement(code);
  std::exit(code);
}

ProcessEnd replaceProcessEnd(ProcessEnd end) { return std::exchange(replacement, end); }

}  // namespace korvelt

#include "base/end_process.h"

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <memory>
#include <new>
#include <utility>

#include "base/files.h"
#include "base/hooks.h"
#include "base/messages.h"

namespace korvelt {
namespace {

ProcessEnd replacement = nullptr;

// Given back when there is no memory left, so that everything can still be closed.
std::unique_ptr<char[]> reserve;

std::string reasonOf(const std::exception_ptr& uncaught) {
  try {
    if (uncaught) std::rethrow_exception(uncaught);
  } catch (const std::bad_alloc&) {
    return "There is not enough memory for what was asked.";
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
  }
  return "Unknown error";
}

}  // namespace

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

void UTSTOP() { (void)UTCLSQ(UTUNIT().output); }

void UTEXIT(int status) { endProcess(status); }

void fatalEnd() {
  hooks().emergencyEnd();
  WALK();
  endProcess(1);
}

void WALK() {
  for (const char* line : {"        ", "        ", " %PROGRAM WALKBACK BY AUXLIB:WALK:",
                           " _________________________________", "        ", " %NOT IMPLEMENTED"})
    writeRecord(UTUNIT().output, line);
}

void endOnUncaughtExceptions() {
  constexpr std::size_t enoughToClose = 1 << 20;
  reserve = std::make_unique<char[]>(enoughToClose);
  std::set_terminate([] {
    reserve.reset();
    MSGPUT(reasonOf(std::current_exception()));
    MSGSYS("KORVELT");
  });
}

}  // namespace korvelt

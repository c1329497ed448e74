#include "base/fatal_end.h"

#include <exception>
#include <memory>
#include <new>

#include "base/end_process.h"
#include "base/hooks.h"
#include "base/messages.h"
#include "base/stop.h"

namespace korvelt {
namespace {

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

void fatalEnd() {
  hooks().emergencyEnd();
  WALK();
  endProcess(1);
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

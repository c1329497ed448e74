#include "ui/dialogs/interrupt.h"

#include <chrono>
#include <utility>

#include "platform/interrupt.h"

namespace korvelt {
namespace {

using Clock = std::chrono::steady_clock;
constexpr auto pause = std::chrono::milliseconds(50);  // a person doesn't notice it

bool requested = false;

struct {
  WorkWatcher watcher;
  bool isWatched = false;
  bool isTelling = false;
  std::string text;
  int depth = 0;
  Clock::time_point next;
} work;

}  // namespace

void QuInterruptSet() { requested = true; }

void QuInterruptClear() {
  requested = false;
  clearInterrupt();
}

bool QuCheckInterrupt() { return requested || interruptPending(); }

bool XSSTOP() {
  if (work.isWatched) tellWorkGoesOn();
  return QuCheckInterrupt();
}

Work::Work(std::string_view interruptText)
    : outerText_(std::exchange(work.text, std::string(interruptText))) {
  if (work.depth++ > 0) return;
  work.next = Clock::now() + pause;
  if (work.watcher.begins) work.watcher.begins();
}

Work::~Work() {
  work.text = outerText_;
  if (--work.depth == 0 && work.watcher.ends) work.watcher.ends();
}

void setWorkWatcher(WorkWatcher watcher) {
  work.watcher = std::move(watcher);
  work.isWatched = static_cast<bool>(work.watcher.goesOn);
}

void tellWorkGoesOn() {
  if (!work.isWatched || work.isTelling || work.depth == 0 || Clock::now() < work.next) return;
  work.isTelling = true;
  work.watcher.goesOn(work.text);
  work.isTelling = false;
  work.next = Clock::now() + pause;
}

}  // namespace korvelt

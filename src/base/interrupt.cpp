#include "base/interrupt.h"

#include <chrono>
#include <utility>

namespace korvelt {
namespace {

using Clock = std::chrono::steady_clock;
constexpr auto pause = std::chrono::milliseconds(50);  // a person doesn't notice it

struct {
  WorkWatcher watcher;
  bool isTelling = false;
  std::string text;
  int depth = 0;
  Clock::time_point next;
} work;

}  // namespace

StopSigns stopSigns;

void QuInterruptSet() { stopSigns.isRequested = true; }

void QuInterruptClear() {
  stopSigns.isRequested = false;
  clearInterrupt();
}

bool QuCheckInterrupt() { return stopSigns.isRequested || interruptPending(); }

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

bool isWorking() { return work.depth > 0; }

void setWorkWatcher(WorkWatcher watcher) {
  work.watcher = std::move(watcher);
  stopSigns.isWatched = static_cast<bool>(work.watcher.goesOn);
}

void tellWorkGoesOn() {
  if (!stopSigns.isWatched || !isWorking() || work.isTelling || Clock::now() < work.next) return;
  work.isTelling = true;
  work.watcher.goesOn(work.text);
  work.isTelling = false;
  work.next = Clock::now() + pause;
}

}  // namespace korvelt

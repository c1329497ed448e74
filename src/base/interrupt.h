// The wish of the person to stop what runs. Ctrl-C sets it; long computations ask XSSTOP, which
// costs next to nothing, and end in good order; the input loops clear it and return to the prompt.
// Ctrl-C itself is caught by platform/interrupt.h.
// Windows must be painted while something runs, and offer a button that stops it: they take part in
// the work that goes on (WorkWatcher).
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/interrupt.h"

namespace korvelt {

void QuInterruptSet();
void QuInterruptClear();
bool QuCheckInterrupt();

// For the application: true when the computation shall stop. Loops ask millions of times.
inline bool XSSTOP();

// The work of one action, from its begin to its end. With a text the person is offered to stop it.
class Work {
 public:
  explicit Work(std::string_view interruptText);
  ~Work();
  Work(const Work&) = delete;
  Work& operator=(const Work&) = delete;

 private:
  std::string outerText_;
};
bool isWorking();

struct WorkWatcher {
  std::function<void()> begins;
  std::function<void(const std::string& interruptText)> goesOn;  // at most every 50 ms
  std::function<void()> ends;
};
void setWorkWatcher(WorkWatcher watcher);

// Tells the watcher when it is time. XSSTOP does so too, unless there are no windows.
void tellWorkGoesOn();

// ---- What XSSTOP looks at

struct StopSigns {
  bool isRequested = false;  // by the program; Ctrl-C has a flag of its own
  bool isWatched = false;    // there are windows to be painted
};
extern StopSigns stopSigns;

inline bool XSSTOP() {
  if (stopSigns.isWatched) tellWorkGoesOn();
  return stopSigns.isRequested || interruptPending();
}

}  // namespace korvelt

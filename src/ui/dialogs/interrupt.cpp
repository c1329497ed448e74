#include "ui/dialogs/interrupt.h"

#include "platform/interrupt.h"

namespace korvelt {
namespace {
bool requested = false;
}

void QuInterruptSet() { requested = true; }

void QuInterruptClear() {
  requested = false;
  clearInterrupt();
}

bool QuCheckInterrupt() { return requested || interruptPending(); }

bool XSSTOP() { return QuCheckInterrupt(); }

}  // namespace korvelt

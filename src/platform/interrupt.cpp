#include "platform/interrupt.h"

#include <signal.h>

namespace korvelt {
namespace {
volatile sig_atomic_t pending = 0;
}

void catchInterrupts() {
  struct sigaction action = {};
  action.sa_handler = [](int) { pending = 1; };
  // No SA_RESTART: a read that waits for the user comes back, so that the line can be given up.
  sigaction(SIGINT, &action, nullptr);
  signal(SIGPIPE, SIG_IGN);
}

bool interruptPending() { return pending != 0; }
void clearInterrupt() { pending = 0; }

}  // namespace korvelt

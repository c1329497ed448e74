#include "platform/interrupt.h"

#include <signal.h>

namespace korvelt {
namespace {
volatile sig_atomic_t pending = 0;
}

void catchInterrupts() {
  struct sigaction action = {};
  action.sa_handler = [](int) { pending = 1; };
  // Output that waits for its reader, such as a pager, goes on afterwards.
  action.sa_flags = SA_RESTART;
  sigaction(SIGINT, &action, nullptr);
  signal(SIGPIPE, SIG_IGN);
}

bool interruptPending() { return pending != 0; }
void clearInterrupt() { pending = 0; }

}  // namespace korvelt

#include "platform/interrupt.h"

#include <signal.h>

namespace korvelt {

volatile std::sig_atomic_t interruptFlag = 0;

void catchInterrupts() {
  struct sigaction action = {};
  action.sa_handler = [](int) { interruptFlag = 1; };
  // Output that waits for its reader, such as a pager, goes on afterwards.
  action.sa_flags = SA_RESTART;
  sigaction(SIGINT, &action, nullptr);
  signal(SIGPIPE, SIG_IGN);
  signal(SIGXFSZ, SIG_IGN);
}

void clearInterrupt() { interruptFlag = 0; }

}  // namespace korvelt

#include "platform/standard_input.h"

#include <poll.h>
#include <unistd.h>

#include <cstdio>

namespace korvelt {

bool inputIsWaiting() {
  // The C library reads ahead; what it has taken already is no longer seen by the system.
  if (stdin->_IO_read_ptr < stdin->_IO_read_end) return true;
  pollfd input{STDIN_FILENO, POLLIN, 0};
  return poll(&input, 1, 0) > 0;
}

}  // namespace korvelt

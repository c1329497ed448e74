#pragma once

#include "base/messages.h"

namespace korvelt {

// Tells the user in one line why something is refused, and returns the status for it.
template <class Status, class... Pieces>
[[nodiscard]] Status refuse(Status status, const Pieces&... pieces) {
  line(pieces...);
  MSGUSE(2);
  return status;
}

}  // namespace korvelt

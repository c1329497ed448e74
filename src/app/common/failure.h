// How a routine ends that leaves it to its caller to show why it failed:
//
//   if (found == noRecord) return failedIn("SDVTXT", "There is no variable named", text);
#pragma once

#include "base/refusal.h"

namespace korvelt {

// Leaves a line that says why, unless the message does so already, and records an error of the
// routine, by which `MSGUST` shows it.
template <class... Words>
Status failedIn(std::string_view routine, const Words&... why) {
  if constexpr (sizeof...(why) > 0) line(why...);
  (void)failed(routine);
  return Status::Failed;
}

}  // namespace korvelt

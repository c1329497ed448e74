// How a routine ends that cannot do what it was asked:
//
//   if (!(thickness > 0)) return refuse("Thickness is not positive:", thickness);
#pragma once

#include <concepts>
#include <type_traits>

#include "base/messages.h"
#include "base/status.h"

namespace korvelt {

// Leaves one line in the message that says why, made of texts and numbers as `line` makes it. The
// caller may add to it, and decides how loudly to show it.
template <class... Words>
Status refuse(const Words&... why) {
  line(why...);
  return Status::Failed;
}

// The same, shown at once at a level of `MSGUSE`.
template <class... Words>
Status refuseAt(int level, const Words&... why) {
  line(why...);
  MSGUSE(level);
  return Status::Failed;
}

// The same, shown at once as a warning.
template <class... Words>
Status refuseNow(const Words&... why) {
  return refuseAt(2, why...);
}

// With a status of the routine's own.
template <class Result, class... Words>
requires std::is_enum_v<Result> || std::same_as<Result, int>
[[nodiscard]] Result refuseNow(Result status, const Words&... why) {
  (void)refuseNow(why...);
  return status;
}

}  // namespace korvelt

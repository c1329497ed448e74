// How a routine ends that cannot do what it was asked. Each of these leaves one line that says why,
// made of texts and numbers as `line` makes it, and returns `Status::Failed`:
//
//   if (!(thickness > 0)) return refuse("Thickness is not positive:", thickness);
//
// They differ in who shows the line:
//
//   refuse      the caller, who may add to it
//   refuseNow   the routine itself, at once, as a warning; `refuseAt` does so at another level
//   failed      whoever calls `MSGUST`, as an error; `dialogCallback` does when a command ends
#pragma once

#include "base/messages.h"
#include "base/status.h"

namespace korvelt {

template <class... Words>
Status refuse(const Words&... why) {
  line(why...);
  return Status::Failed;
}

template <class... Words>
Status refuseAt(Level level, const Words&... why) {
  say(level, why...);
  return Status::Failed;
}

template <class... Words>
Status refuseNow(const Words&... why) {
  return refuseAt(Level::Warning, why...);
}

// Records an error of `routine` beside the message, which says why already if no words are given.
template <class... Words>
Status failed(std::string_view routine, const Words&... why) {
  if constexpr (sizeof...(why) > 0) line(why...);
  MSGSTS("", routine, 1, StatusWord::Error);
  return Status::Failed;
}

}  // namespace korvelt

// The messages of a command wait until it has ended: "Created Variable ..." must not stand before
// the error of a command that was taken back.
//
//   HeldMessages messages;
//   if (callback() != 0) messages.keepProblems();
//
// Whoever begins something long, or asks the person, has all that waits shown first. Prints do so
// by themselves.
// Code: held_messages.cpp
#pragma once

#include <string_view>

#include "base/hooks.h"

namespace korvelt {

// Inside another one it does nothing.
class HeldMessages {
 public:
  HeldMessages();
  ~HeldMessages();  // shows what waits
  HeldMessages(const HeldMessages&) = delete;
  HeldMessages& operator=(const HeldMessages&) = delete;

  // Forgets what tells of successes and progress, unless nothing else tells why the command was
  // refused.
  void keepProblems();

 private:
  const bool isOuter_;
};

// From now on the messages of the present command are shown at once.
void showHeldMessages();

// Some messages only inform and yet tell what is wrong: those of level 1, with a star, and those of
// the database, "%DS".
bool tellsOfProblem(MessageKind kind, std::string_view text);

}  // namespace korvelt

#pragma once

#include <string>
#include <vector>

#include "base/messages.h"

namespace korvelt {

// Keeps a message that waits in the buffer, and the status that was recorded with it, from what
// happens while this object lives: so that clearing up after a failure doesn't bury why it failed.
class PendingMessage {
 public:
  PendingMessage() : status_(MSGGST()) {
    while (auto text = MSGGET()) lines_.push_back(*std::move(text));
    MSGRST();
  }
  ~PendingMessage() {
    MSGCLR();
    MSGRST();
    for (const std::string& text : lines_) MSGPUT(text);
    if (status_.status != StatusWord::Ok)
      MSGSTS(status_.module, status_.routine, status_.code, status_.status);
  }
  PendingMessage(const PendingMessage&) = delete;
  PendingMessage& operator=(const PendingMessage&) = delete;

 private:
  RecordedStatus status_;
  std::vector<std::string> lines_;
};

}  // namespace korvelt

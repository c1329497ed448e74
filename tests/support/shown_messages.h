// For tests: keeps the messages that would have been shown to the user, and turns the end of the
// process into an exception.
#pragma once

#include <string>
#include <vector>

#include "base/end_process.h"
#include "base/hooks.h"

namespace korvelt {

struct ShownMessage {
  MessageKind kind;
  bool box;
  std::string text;
};

struct ProcessEnded {
  int code;
};

// Every test has a process of its own, so nothing is put back.
class ShownMessages : public std::vector<ShownMessage> {
 public:
  ShownMessages() {
    hooks().showMessage = [this](MessageKind kind, bool box, std::string_view text) {
      push_back({kind, box, std::string(text)});
    };
    replaceProcessEnd([](int code) { throw ProcessEnded{code}; });
  }

  // All in one text.
  std::string text() const {
    std::string all;
    for (const ShownMessage& message : *this) all += message.text;
    return all;
  }
};

}  // namespace korvelt
